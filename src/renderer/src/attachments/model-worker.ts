import { readShapes } from './model-shapes';

/** Reads long models beside the page, which goes on meanwhile and can end this. */
self.onmessage = ({ data }: MessageEvent<{ bytes: ArrayBuffer; format: 'stl' | 'obj' }>) => {
  const shapes = readShapes(data.bytes, data.format);
  const transfer = shapes.flatMap(({ attributes }) =>
    Object.values(attributes).map(([, values]) => values.buffer as ArrayBuffer),
  );
  self.postMessage(shapes, { transfer });
};
