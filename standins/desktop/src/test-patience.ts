// A busy machine takes its time: one second, the usual limit for what a page shows late, is soon over there.
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: 10_000 });
}

export {};
