import { readShapes } from './model-shapes';

/** Reads long models in a worker, so that the page stays responsive and can stop it. */
self.onmessage = ({ data }: MessageEvent<{ bytes: ArrayBuffer; format: 'stl' | 'obj' }>) => {
  const shapes = readShapes(data.bytes, data.format);
  const transfer = shapes.flatMap(({ attributes }) =>
    Object.values(attributes).map(([, values]) => values.buffer as ArrayBuffer),
  );
  self.postMessage(shapes, { transfer });
};
