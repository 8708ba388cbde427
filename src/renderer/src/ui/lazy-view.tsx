import { type ComponentType, lazy, Suspense, useState } from 'react';

/**
 * Creates a view whose code loads when it is first shown. Use it inside an `AreaErrorBoundary`, which offers a retry
 * if the code fails to load.
 */
export function lazyView<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let loaded: ComponentType<Props> | undefined;
  const loadOnce = async () => {
    loaded = await load();
    return { default: loaded };
  };
  // biome-ignore lint/correctness/noComponentHookFactories: called when a module loads, never while rendering
  return function LazyView(props: Props) {
    // Once loaded, the view renders immediately. `lazy` would show nothing for a moment each time.
    const [View] = useState(() => loaded ?? lazy(loadOnce));
    return (
      <Suspense>
        <View {...props} />
      </Suspense>
    );
  };
}
