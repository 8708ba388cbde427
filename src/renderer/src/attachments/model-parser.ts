import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Group,
  LineBasicMaterial,
  LineSegments,
  LoadingManager,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Points,
  PointsMaterial,
} from 'three';
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import type { ModelFormat } from './file-rules';
import { checkModel } from './model-limits';
import type { Shape } from './model-shapes';

const LONGEST_READ_MS = 15_000;

export const defaultModelMaterial = (tint: string) =>
  new MeshStandardMaterial({ color: tint, metalness: 0.15, roughness: 0.55, side: DoubleSide });

/**
 * Returns a loading manager that refuses external files. Requests for them would tell a model's author who looks at it.
 */
function closedManager(): LoadingManager {
  const manager = new LoadingManager();
  manager.setURLModifier((address) => {
    if (/^(?:data|blob):/i.test(address)) return address;
    throw new Error('The model refers to a file outside of itself');
  });
  return manager;
}

async function parseScene(data: ArrayBuffer | string): Promise<Object3D> {
  const { scene } = await new GLTFLoader(closedManager()).parseAsync(data, '');
  // A file may contain only parts that other files use.
  if (!scene) throw new Error('The model has no scene');
  return scene;
}

export const materialsOf = (mesh: Mesh): Material[] => [mesh.material].flat();

export const isMesh = (object: Object3D): object is Mesh => 'isMesh' in object && object.isMesh === true;

function buildObject({ kind, attributes }: Shape, tint: string): Object3D {
  const geometry = new BufferGeometry();
  for (const [name, [size, values]] of Object.entries(attributes)) {
    geometry.setAttribute(name, new BufferAttribute(values, size));
  }
  if (kind === 'lines') return new LineSegments(geometry, new LineBasicMaterial({ color: tint }));
  if (kind === 'points') return new Points(geometry, new PointsMaterial({ color: tint }));
  const material = defaultModelMaterial(tint);
  material.vertexColors = geometry.hasAttribute('color');
  return new Mesh(geometry, material);
}

export function buildModel(shapes: readonly Shape[], format: 'stl' | 'obj', tint: string): Object3D {
  const model = new Group().add(...shapes.map((shape) => buildObject(shape, tint)));
  // STL files use Z as the upward axis, the scene uses Y.
  if (format === 'stl') model.rotation.x = -Math.PI / 2;
  return new Group().add(model);
}

function readInWorker(bytes: ArrayBuffer, format: 'stl' | 'obj', signal?: AbortSignal): Promise<Shape[]> {
  const worker = new Worker(new URL('./model-worker.ts', import.meta.url), { type: 'module' });
  const ends = AbortSignal.any([AbortSignal.timeout(LONGEST_READ_MS), ...(signal ? [signal] : [])]);
  return new Promise<Shape[]>((resolve, reject) => {
    ends.addEventListener('abort', () => reject(ends.reason));
    worker.onerror = (event) => reject(new Error(event.message));
    worker.onmessage = ({ data }) => resolve(data);
    worker.postMessage({ bytes, format }, [bytes]);
  }).finally(() => worker.terminate());
}

/**
 * Builds a model from the bytes of a file. The caller can't use `bytes` afterwards, as they may be transferred to a
 * worker.
 */
export async function parseModel(
  bytes: ArrayBuffer,
  format: ModelFormat,
  tint: string,
  signal?: AbortSignal,
): Promise<Object3D> {
  checkModel(bytes, format);
  if (format === 'glb') return parseScene(bytes);
  if (format === 'gltf') return parseScene(new TextDecoder().decode(bytes));
  return buildModel(await readInWorker(bytes, format, signal), format, tint);
}
