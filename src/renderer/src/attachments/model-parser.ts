import {
  DoubleSide,
  Group,
  LoadingManager,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import { OBJLoader } from 'three/examples/jsm/loaders/OBJLoader.js';
import { STLLoader } from 'three/examples/jsm/loaders/STLLoader.js';
import type { ModelFormat } from './file-rules';

export const defaultModelMaterial = (tint: string) =>
  new MeshStandardMaterial({ color: tint, metalness: 0.15, roughness: 0.55, side: DoubleSide });

/** A model comes from anyone. Whatever it names outside of itself would tell them who looks at it. */
function closedManager(): LoadingManager {
  const manager = new LoadingManager();
  manager.setURLModifier((address) => {
    if (/^(?:data|blob):/i.test(address)) return address;
    throw new Error('The model refers to a file outside of itself');
  });
  return manager;
}

const textOf = (bytes: ArrayBuffer) => new TextDecoder().decode(bytes);

async function parseScene(data: ArrayBuffer | string): Promise<Object3D> {
  const { scene } = await new GLTFLoader(closedManager()).parseAsync(data, '');
  return scene;
}

function parseStl(bytes: ArrayBuffer, tint: string): Object3D {
  const geometry = new STLLoader().parse(bytes);
  geometry.computeVertexNormals();
  const material = defaultModelMaterial(tint);
  material.vertexColors = geometry.hasAttribute('color');
  const mesh = new Mesh(geometry, material);
  // These files point upwards with Z, the scene with Y.
  mesh.rotation.x = -Math.PI / 2;
  return new Group().add(mesh);
}

export const materialsOf = (mesh: Mesh): Material[] => [mesh.material].flat();

export const isMesh = (object: Object3D): object is Mesh => 'isMesh' in object && object.isMesh === true;

function parseObj(text: string, tint: string): Object3D {
  const model = new OBJLoader(closedManager()).parse(text);
  model.traverse((object) => {
    if (!isMesh(object)) return;
    const materials = materialsOf(object);
    if (materials.some((material) => material instanceof MeshStandardMaterial)) return;
    for (const material of materials) material.dispose();
    object.material = defaultModelMaterial(tint);
  });
  return model;
}

export async function parseModel(bytes: ArrayBuffer, format: ModelFormat, tint: string): Promise<Object3D> {
  if (format === 'glb') return parseScene(bytes);
  if (format === 'gltf') return parseScene(textOf(bytes));
  return format === 'stl' ? parseStl(bytes, tint) : parseObj(textOf(bytes), tint);
}
