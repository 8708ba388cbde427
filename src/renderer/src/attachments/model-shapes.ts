import { type BufferGeometry, type Object3D, Points } from 'three';
import { OBJLoader } from 'three/examples/jsm/loaders/OBJLoader.js';
import { STLLoader } from 'three/examples/jsm/loaders/STLLoader.js';
import { checkPoints } from './model-limits';

/** What a worker can hand over of a form: plain numbers. */
export interface Shape {
  kind: 'faces' | 'lines' | 'points';
  /** By name: how many numbers make one entry, and all of them. */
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

/** These formats hold shapes only, written out one by one: long files take long. */
export function readShapes(bytes: ArrayBuffer, format: 'stl' | 'obj'): Shape[] {
  const shapes: Shape[] = [];
  if (format === 'stl') {
    const geometry = new STLLoader().parse(bytes);
    // Many programs leave them out by writing zeros.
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
