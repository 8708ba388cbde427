import { type BufferGeometry, type Object3D, Points } from 'three';
import { OBJLoader } from 'three/examples/jsm/loaders/OBJLoader.js';
import { STLLoader } from 'three/examples/jsm/loaders/STLLoader.js';
import { checkPoints } from './model-limits';

/** A shape as plain numbers, which a worker can transfer. */
export interface Shape {
  kind: 'faces' | 'lines' | 'points';
  /** Each attribute by its name: how many numbers make one entry, and all the numbers. */
  attributes: Record<string, [size: number, values: Float32Array]>;
}

function shapeOf(geometry: BufferGeometry, kind: Shape['kind']): Shape {
  if (kind === 'faces' && !geometry.hasAttribute('normal')) geometry.computeVertexNormals();
  return {
    kind,
    attributes: Object.fromEntries(
      Object.entries(geometry.attributes).map(([name, { itemSize, array }]) => [
        name,
        [itemSize, new Float32Array(array)],
      ]),
    ),
  };
}

/** Reads the shapes of an STL or OBJ file, which takes a while for long files. */
export function readShapes(bytes: ArrayBuffer, format: 'stl' | 'obj'): Shape[] {
  const shapes: Shape[] = [];
  if (format === 'stl') {
    const geometry = new STLLoader().parse(bytes);
    // Many programs write zeros instead of real normals, so they are always computed.
    geometry.deleteAttribute('normal');
    shapes.push(shapeOf(geometry, 'faces'));
  } else {
    new OBJLoader().parse(new TextDecoder().decode(bytes)).traverse((object: Object3D) => {
      if (!('geometry' in object)) return;
      const kind = 'isMesh' in object ? 'faces' : object instanceof Points ? 'points' : 'lines';
      shapes.push(shapeOf(object.geometry as BufferGeometry, kind));
    });
  }
  checkPoints(shapes.reduce((sum, { attributes }) => sum + (attributes.position?.[1].length ?? 0) / 3, 0));
  return shapes;
}
