/** Development demonstrations, each loaded only when it is asked for. */
export function runDemos(env: NodeJS.ProcessEnv): void {
  const start = (tag: string, demo: Promise<void>) => demo.catch((error) => console.error(`[${tag}]`, error));
  if (env.ZAVI_BOLM_SCREEN_UI_DEMO === '1') {
    void start(
      'ScreenUiDemo',
      import('computer-use/screen-ui').then((it) => it.runScreenUiDemo()),
    );
  }
  if (env.ZAVI_BOLM_ISLAND_TRIGGER) {
    void start(
      'IslandDemo',
      import('computer-use/island').then((it) => it.runIslandDemo()),
    );
  }
  if (env.ZAVI_BOLM_CURSOR_DEMO === '1') {
    void start(
      'CursorDemo',
      import('computer-use/cursors').then((it) => it.runCursorDemo()),
    );
  }
}
