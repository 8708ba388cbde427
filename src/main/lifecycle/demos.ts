type Demos = typeof import('computer-use/demos');

/** Runs the demonstrations for developers that environment variables request. Their code is loaded only then. */
export function runDemos(env: NodeJS.ProcessEnv): void {
  const start = (tag: string, run: (demos: Demos) => Promise<void>) =>
    void import('computer-use/demos').then(run).catch((error) => console.error(`[${tag}]`, error));
  if (env.ZAVI_BOLM_SCREEN_UI_DEMO === '1') start('ScreenUiDemo', (demos) => demos.runScreenUiDemo());
  if (env.ZAVI_BOLM_ISLAND_TRIGGER) start('IslandDemo', (demos) => demos.runIslandDemo());
  if (env.ZAVI_BOLM_CURSOR_DEMO === '1') start('CursorDemo', (demos) => demos.runCursorDemo());
}
