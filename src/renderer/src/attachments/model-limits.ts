import { isRecord, recordOf } from 'bolm-ui/fields';
import type { ModelFormat } from './file-rules';

/** A model with more points isn't shown. Any computer can rotate this many smoothly, and real models have far fewer. */
const MOST_POINTS = 8_000_000;
const MOST_PARTS = 20_000;

const GLB_JSON_AT = 20;
const STL_HEAD = 84;
const STL_FACE = 50;

type Fields = Record<string, unknown>;
const listOf = (value: unknown): Fields[] => (Array.isArray(value) ? value.map(recordOf) : []);
const numbersOf = (value: unknown): number[] =>
  Array.isArray(value) ? value.filter((one) => typeof one === 'number') : [];
const countOf = (record: Fields | undefined) => Number(record?.count) || 0;

const tooMuch = () => new Error('The model declares more than it holds, or more than can be shown');

export function checkPoints(count: number): void {
  if (!(count <= MOST_POINTS)) throw tooMuch();
}

function sceneText(bytes: ArrayBuffer, format: 'glb' | 'gltf'): string {
  if (format === 'gltf') return new TextDecoder().decode(bytes);
  const length = new DataView(bytes).getUint32(12, true);
  return new TextDecoder().decode(new Uint8Array(bytes, GLB_JSON_AT, length));
}

/** Checks a glTF scene: a few bytes can declare millions of points, or show the same part thousands of times. */
function checkScene(text: string, bytes: number): void {
  const file = recordOf(JSON.parse(text));
  const accessors = listOf(file.accessors);
  const meshes = listOf(file.meshes);
  const nodes = listOf(file.nodes);
  if (accessors.some((one) => countOf(one) > bytes)) throw tooMuch();
  // These accessors take memory although the file contains no data for them.
  const withoutData = accessors.filter((one) => one.bufferView === undefined || isRecord(one.sparse));
  checkPoints(withoutData.reduce((sum, one) => sum + countOf(one), 0));

  const sizeOf = (indices: unknown[]) =>
    Math.max(0, ...indices.map((index) => countOf(accessors[Number(index)])));
  const primitivesOf = meshes.map((mesh) => listOf(mesh.primitives));
  const pointsOf = primitivesOf.map((primitives) =>
    primitives.reduce(
      (sum, { attributes, indices }) => sum + sizeOf([recordOf(attributes).POSITION, indices]),
      0,
    ),
  );
  let points = 0;
  let parts = 0;
  // Check the limits inside the loop, because it would never end for a part that contains itself.
  const open = listOf(file.scenes).flatMap((scene) => numbersOf(scene.nodes));
  for (let at = open.pop(); at !== undefined; at = open.pop()) {
    const node = nodes[at];
    if (!node) continue;
    const mesh = Number(node.mesh);
    const copies = recordOf(recordOf(node.extensions).EXT_mesh_gpu_instancing).attributes;
    points += (pointsOf[mesh] ?? 0) * Math.max(1, sizeOf(Object.values(recordOf(copies))));
    parts += 1 + (primitivesOf[mesh]?.length ?? 0);
    checkPoints(points);
    for (const child of numbersOf(node.children)) open.push(child);
    if (parts + open.length > MOST_PARTS) throw tooMuch();
  }
}

/** Throws if a model would freeze the page. Called before the model is built. */
export function checkModel(bytes: ArrayBuffer, format: ModelFormat): void {
  if (format === 'glb' || format === 'gltf') checkScene(sceneText(bytes, format), bytes.byteLength);
  if (format !== 'stl' || bytes.byteLength < STL_HEAD) return;
  const start = new TextDecoder('latin1').decode(new Uint8Array(bytes, 0, 10));
  const faces = new DataView(bytes).getUint32(80, true);
  if (!start.includes('solid') && STL_HEAD + faces * STL_FACE > bytes.byteLength) throw tooMuch();
}
