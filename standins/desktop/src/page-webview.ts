/**
 * Implements `<webview>` elements: the application process loads each embedded page separately, and the element shows
 * screenshots of it and forwards clicks to it. The function is sent to pages as source text, so it can't use anything
 * from outside itself.
 */
export function installWebviews(request: (message: Record<string, unknown>) => Promise<unknown>): void {
  // Mirrors what the application process answers to `webview-attach`. The params come back as it
  // wants them used, since the first load takes its address from `params.src` there and not from
  // the element.
  type Attached = { id: number; params: { src?: string } };
  interface Facts {
    url: string;
    title: string;
    icon: string | null;
    back: boolean;
    forward: boolean;
    failure?: { errorCode: number; errorDescription: string };
  }
  /** The id of each element's embedded page. Null while the application decides whether to allow it. */
  const attached = new WeakMap<Element, number | null>();

  // Copies the source into a canvas of its own, so the result no longer depends on the source.
  // `resize` calls this function again with that canvas, which gives an object with the same
  // methods.
  const picture = (source: CanvasImageSource, width: number, height: number) => {
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    canvas.getContext('2d')?.drawImage(source, 0, 0, width, height);
    const bytes = (type: string, quality?: number) => {
      // The part after the comma is base64, and `atob` turns it into one character per byte. A
      // canvas without area gives a data URL with nothing after the comma, so the result is an
      // empty array.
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
        // A missing side follows from the other one, so the proportions stay. For a picture of 80
        // by 40, `{ width: 40 }` gives a height of 40 * 40 / 80 = 20, and an empty object keeps
        // the size.
        const wide = size.width ?? Math.round((width * (size.height ?? height)) / height);
        return picture(canvas, wide, size.height ?? Math.round((height * wide) / width));
      },
    };
  };

  const attach = async (view: HTMLElement) => {
    // `has` is also true for the null of an undecided element, so a second mutation can't attach
    // it twice. An element without `src` isn't recorded and gets another chance when the attribute
    // is set.
    if (attached.has(view) || !view.getAttribute('src')) return;
    attached.set(view, null);
    const params = Object.fromEntries(Array.from(view.attributes, ({ name, value }) => [name, value]));
    const answer = (await request({ kind: 'webview-attach', params })) as Attached | undefined;
    if (!answer) return view.remove();
    const { id } = answer;
    // The element left the document while the application was deciding. At that moment `end` found
    // null and reported nothing, so the page that now exists has to be given up here.
    if (!view.isConnected) return void request({ kind: 'webview-gone', id });
    attached.set(view, id);
    // Width and height have no effect on an inline element, so without this a page's size for the
    // view would be ignored.
    if (getComputedStyle(view).display === 'inline') view.style.display = 'inline-block';
    const shown = document.createElement('canvas');
    shown.style.cssText = 'display:block;width:100%;height:100%';
    let facts: Facts = { url: '', title: '', icon: null, back: false, forward: false };

    // The details become properties of the event itself, so listeners read `event.url` and not
    // `event.detail.url`.
    const emit = (name: string, detail: object = {}) =>
      view.dispatchEvent(Object.assign(new Event(name), detail));
    const capture = async () => {
      const { width, height } = view.getBoundingClientRect();
      const size = { width: Math.round(width), height: Math.round(height) };
      const answered = await request({ kind: 'webview-capture', id, size });
      const file = new Blob([answered as Uint8Array<ArrayBuffer>], { type: 'image/png' });
      return createImageBitmap(file);
    };
    const draw = async () => {
      if (!view.isConnected || !view.clientWidth || !view.clientHeight) return;
      // A failed capture leaves the previous picture in place. The canvas gets its new size, which
      // clears it, only once the new image is ready.
      const image = await capture().catch(() => null);
      if (!image) return;
      shown.width = image.width;
      shown.height = image.height;
      shown.getContext('2d')?.drawImage(image, 0, 0);
    };
    // Runs one action in the embedded page, replaces `facts` with the answer and emits what
    // changed. A load reports start, then failure or navigation, then stop. A click emits no
    // loading events, but still emits `did-navigate` if the address differs afterwards.
    const act = async (action: string, detail: object = {}) => {
      const loads = action !== 'click';
      if (loads) emit('did-start-loading');
      const before = facts;
      facts = (await request({ kind: 'webview-act', id, action, ...detail })) as Facts;
      const { url, title, icon, failure } = facts;
      if (failure) emit('did-fail-load', { ...failure, validatedURL: url, isMainFrame: true });
      else {
        if (loads || url !== before.url) emit('did-navigate', { url });
        if (title !== before.title) emit('page-title-updated', { title, explicitSet: true });
        if (icon && icon !== before.icon) emit('page-favicon-updated', { favicons: [icon] });
        if (loads) for (const name of ['dom-ready', 'did-finish-load']) emit(name);
      }
      if (loads) emit('did-stop-loading');
      await draw();
    };
    Object.assign(view, {
      getURL: () => facts.url,
      getTitle: () => facts.title,
      canGoBack: () => facts.back,
      canGoForward: () => facts.forward,
      goBack: () => void act('back'),
      goForward: () => void act('forward'),
      loadURL: (url: string) => act('load', { url }),
      reload: () => void act('reload'),
      reloadIgnoringCache: () => void act('reload'),
      stop: () => {},
      isLoading: () => false,
      getWebContentsId: () => id,
      setAudioMuted: () => {},
      executeJavaScript: (code: string) => request({ kind: 'webview-run', id, code }),
      capturePage: async () => {
        const image = await capture();
        return picture(image, image.width, image.height);
      },
    });
    view.append(shown);
    // The canvas fills the element and is captured at the element's size, so the offset of a click
    // can be sent as a position in the page without scaling.
    view.addEventListener('click', ({ offsetX: x, offsetY: y }) => void act('click', { x, y }));
    // The observer also fires once when observation begins, and again when removal from the
    // document shrinks the element to nothing. The latter is the moment to disconnect.
    const observer = new ResizeObserver(() => (view.isConnected ? void draw() : observer.disconnect()));
    observer.observe(view);
    emit('did-attach');
    void act('load', { url: answer.params.src ?? '' });
  };

  const look = (node: Node) => {
    // A mutation names only the root of an inserted subtree, so views nested inside it have to be
    // searched for.
    if (!(node instanceof HTMLElement)) return;
    if (node.localName === 'webview') void attach(node);
    for (const view of node.querySelectorAll<HTMLElement>('webview')) void attach(view);
  };
  const end = (node: Node) => {
    // A node that was moved is listed as removed too, but is connected again by the time this
    // runs. It keeps its embedded page.
    if (!(node instanceof HTMLElement) || node.isConnected) return;
    for (const view of [node, ...node.querySelectorAll('webview')]) {
      const id = attached.get(view);
      if (id) void request({ kind: 'webview-gone', id });
    }
  };
  // This sees only changes made after the call, so it has to be installed before the page's
  // elements are created.
  new MutationObserver((changes) => {
    for (const change of changes) {
      if (change.type === 'attributes') look(change.target);
      for (const node of change.addedNodes) look(node);
      for (const node of change.removedNodes) end(node);
    }
  }).observe(document, { childList: true, subtree: true, attributes: true, attributeFilter: ['src'] });
}
