/**
 * Shows `<webview>` elements as frames inside them. Sent to pages as source text, so it may use nothing
 * from outside itself. What a frame can't do, reading or drawing a foreign page, the application process
 * does with a page of its own.
 */
export function installWebviews(
  ask: (question: Record<string, unknown>) => unknown,
  request: (message: Record<string, unknown>) => Promise<unknown>,
): void {
  type Attached = { id: number; params: { src?: string } };
  const attached = new WeakMap<Element, { id: number; frame: HTMLIFrameElement }>();

  const picture = (source: CanvasImageSource, width: number, height: number) => {
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    canvas.getContext('2d')?.drawImage(source, 0, 0, width, height);
    const bytes = (type: string, quality?: number) => {
      const text = atob(canvas.toDataURL(type, quality).split(',')[1] ?? '');
      return Uint8Array.from(text, (sign) => sign.charCodeAt(0));
    };
    return {
      isEmpty: () => width === 0 || height === 0,
      getSize: () => ({ width, height }),
      toDataURL: () => canvas.toDataURL(),
      toPNG: () => bytes('image/png'),
      toJPEG: (quality: number) => bytes('image/jpeg', quality / 100),
      resize: (size: { width?: number; height?: number }) => {
        const wide = size.width ?? Math.round((width * (size.height ?? height)) / height);
        return picture(canvas, wide, size.height ?? Math.round((height * wide) / width));
      },
    };
  };

  const attach = (view: HTMLElement) => {
    if (attached.has(view) || !view.getAttribute('src')) return;
    const params = Object.fromEntries(Array.from(view.attributes, ({ name, value }) => [name, value]));
    const answer = ask({ kind: 'attach-webview', params, preferences: {} }) as Attached | undefined;
    if (!answer) return view.remove();
    const frame = document.createElement('iframe');
    frame.style.cssText = 'border:0;width:100%;height:100%;display:block';
    frame.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms allow-popups');
    attached.set(view, { id: answer.id, frame });
    if (getComputedStyle(view).display === 'inline') view.style.display = 'inline-block';

    const emit = (name: string, detail: object = {}) =>
      view.dispatchEvent(Object.assign(new Event(name), detail));
    frame.addEventListener('load', () => {
      for (const name of ['did-navigate', 'dom-ready', 'did-finish-load', 'did-stop-loading']) {
        emit(name, { url: frame.src });
      }
    });
    const load = async (url: string) => {
      emit('did-start-loading');
      // A frame says nothing about failures: the application process tries the address.
      const failure = await request({ kind: 'webview-probe', id: answer.id, url });
      if (failure) emit('did-fail-load', { ...(failure as object), validatedURL: url, isMainFrame: true });
      else frame.src = url;
    };
    Object.assign(view, {
      getURL: () => frame.src,
      loadURL: load,
      reload: () => load(frame.src),
      reloadIgnoringCache: () => load(frame.src),
      stop: () => {},
      isLoading: () => false,
      getWebContentsId: () => answer.id,
      setAudioMuted: () => {},
      executeJavaScript: (code: string) =>
        request({ kind: 'webview-run', id: answer.id, url: frame.src, code }),
      capturePage: async () => {
        const { width, height } = view.getBoundingClientRect();
        const size = { width: Math.round(width), height: Math.round(height) };
        const bytes = (await request({
          kind: 'webview-capture',
          id: answer.id,
          url: frame.src,
          size,
        })) as Uint8Array<ArrayBuffer>;
        const image = await createImageBitmap(new Blob([bytes], { type: 'image/png' }));
        return picture(image, image.width, image.height);
      },
    });
    view.append(frame);
    emit('did-attach');
    void load(answer.params.src ?? '');
  };

  const look = (node: Node) => {
    if (!(node instanceof HTMLElement)) return;
    if (node.localName === 'webview') attach(node);
    for (const view of node.querySelectorAll<HTMLElement>('webview')) attach(view);
  };
  new MutationObserver((changes) => {
    for (const change of changes) {
      if (change.type === 'attributes') look(change.target);
      for (const node of change.addedNodes) look(node);
      for (const node of change.removedNodes) {
        const gone =
          node instanceof HTMLElement && node.localName === 'webview' ? attached.get(node) : undefined;
        if (gone && !node.isConnected) void request({ kind: 'webview-gone', id: gone.id });
      }
    }
  }).observe(document, { childList: true, subtree: true, attributes: true, attributeFilter: ['src'] });
}
