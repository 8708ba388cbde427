// @vitest-environment happy-dom
import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import { deviceFileMeantFor, deviceFileStatus, normalizeDeviceFile } from './device-file';
import { canPreviewModel, fileKindLabel, modelFormatOf } from './file-rules';
import { checkModel } from './model-limits';
import { buildModel, defaultModelMaterial, parseModel } from './model-parser';
import { readShapes } from './model-shapes';
import { tileSource } from './picture-source';

// The cases cover an ending in capitals with a general type, a type with a parameter after the
// semicolon, and a type that decides because the ending is unknown. With neither, there is no
// format and the label is the general word for a file.
test.each([
  ['a.GLTF', 'application/octet-stream', 'gltf', 'GLTF'],
  ['part', 'model/obj; charset=utf-8', 'obj', 'OBJ'],
  ['part.backup', 'application/sla', 'stl', 'SLA'],
  ['part', null, null, 'Datei'],
])('%s with the type %s has the model format %s and the label %s', (name, mime, format, label) => {
  expect([modelFormatOf(name, mime), fileKindLabel({ name, mime })]).toEqual([format, label]);
});

test('models over 30 MiB have no preview', () => {
  // 30 × 1024 × 1024 is 31,457,280, so the limit itself is still allowed and one byte more is not.
  expect([31_457_280, 31_457_281].map((size) => canPreviewModel({ name: 'a.stl', size }))).toEqual([
    true,
    false,
  ]);
});

test('a picture is loaded in full size only if it is small and the only one', () => {
  const picture = { id: 'p', name: 'p', url: '/full', thumbnail_url: '/small' };
  // The size limit lies somewhere between these two values.
  expect(tileSource({ ...picture, size: 1_400_000 }, true)).toBe('/full');
  expect(tileSource({ ...picture, size: 1_600_000 }, true)).toBe('/small');
  // Among several pictures even a single byte doesn't justify the full size.
  expect(tileSource({ ...picture, size: 1 }, false)).toBe('/small');
  // A local preview wins over the thumbnail.
  expect(tileSource({ ...picture, preview_url: 'blob:x' }, false)).toBe('blob:x');
});

const bytesOf = (text: string) => new TextEncoder().encode(text).buffer as ArrayBuffer;
/**
 * A minimal glTF scene with one triangle. Its three points take 12 bytes each, which makes the 36
 * bytes of the buffer.
 */
const triangle = (uri: string) => ({
  asset: { version: '2.0' },
  scene: 0,
  scenes: [{ nodes: [0] }],
  nodes: [{ mesh: 0 }],
  meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
  accessors: [{ bufferView: 0, componentType: 5126, count: 3, type: 'VEC3', min: [0, 0, 0], max: [0, 0, 0] }],
  bufferViews: [{ buffer: 0, byteLength: 36 }],
  buffers: [{ byteLength: 36, uri }],
});

test('a model loads its embedded data, but no external files', async () => {
  const parse = (uri: string) => parseModel(bytesOf(JSON.stringify(triangle(uri))), 'gltf', '#fff');
  // Four base64 characters hold three bytes, so 48 of them give exactly the 36 bytes that the
  // buffer declares.
  const scene = await parse(`data:application/octet-stream;base64,${'A'.repeat(48)}`);
  expect(scene.getObjectByProperty('isMesh', true)).toBeDefined();
  // An absolute, a relative, a protocol-relative and a file address must all be refused.
  for (const uri of ['https://example.com/who', 'part.bin', '//example.com/who', 'file:///etc/hosts']) {
    await expect(parse(uri)).rejects.toThrow('outside of itself');
  }
});

/**
 * Replaces whole top-level fields of the valid scene, so each case below is wrong in one respect
 * only.
 */
const sceneWith = (change: object) => ({ ...triangle(''), ...change });
const points = (count: number, more = {}) => ({ componentType: 5126, type: 'VEC3', count, ...more });
/**
 * A binary STL has 80 bytes of header, 4 bytes for the number of faces and 50 bytes per face. 284
 * bytes therefore hold exactly 4 faces, whatever number is declared.
 */
const stl = (faces: number) => {
  const bytes = new ArrayBuffer(284);
  new DataView(bytes).setUint32(80, faces, true);
  return bytes;
};

// Small files that declare huge scenes. In the doubling case each node holds the next one twice,
// so node 39 would be reached 2^39 times although the file lists only 40 nodes.
test.each([
  ['points without a byte in the file', sceneWith({ accessors: [points(20_000_000)] })],
  ['more points than bytes', sceneWith({ accessors: [points(20_000_000, { bufferView: 0 })] })],
  ['one part shown again and again', sceneWith({ scenes: [{ nodes: Array(30_000).fill(0) }] })],
  ['a part that holds itself', sceneWith({ nodes: [{ mesh: 0, children: [0] }] })],
  [
    'parts that double at each step',
    sceneWith({ nodes: Array.from({ length: 40 }, (_, n) => ({ children: [n + 1, n + 1] })) }),
  ],
  ['more faces than bytes', stl(80_000_000)],
])('a model with %s is refused before it is built', (_what, model) => {
  const bytes = model instanceof ArrayBuffer ? model : bytesOf(JSON.stringify(model));
  // `checkModel` throws directly instead of returning a promise, so the call is wrapped in a
  // function. Nothing is parsed or built here.
  expect(() => checkModel(bytes, model instanceof ArrayBuffer ? 'stl' : 'gltf')).toThrow('declares more');
});

test('a valid model is accepted', () => {
  expect(() => checkModel(bytesOf(JSON.stringify(triangle('x'))), 'gltf')).not.toThrow();
  expect(() => checkModel(stl(4), 'stl')).not.toThrow();
});

test('models without their own material get the given colour', () => {
  // The text refers to a material library but assigns no material to its face, so the given colour
  // must be used.
  const shapes = readShapes(bytesOf('mtllib x.mtl\nv 0 0 0\nv 1 0 0\nv 0 1 0\nf 1 2 3\n'), 'obj');
  const mesh = buildModel(shapes, 'obj', '#123456').getObjectByProperty('isMesh', true) as Mesh;
  expect(mesh.material).toMatchObject({ color: defaultModelMaterial('#123456').color });
});

test('the record of a sent file is corrected where it is incomplete, and refused where it is invalid', () => {
  const file = { attachment_id: 'f', name: 'a.txt', agent_id: 'n' };
  // The entry in the middle is the latest, but its device is unknown, so it is dropped. Of the
  // other two, the first has the later time and must become `last`, although it isn't at the end.
  const saved = [
    { device: 'mac', at: '2026-01-02', device_name: 'Desk' },
    { device: 'fridge', at: '2026-01-03' },
    { device: 'web', at: '2026-01-01' },
  ];
  // An unknown target becomes `any`, and the missing size and type get their defaults.
  const meta = normalizeDeviceFile('agent', { device_file: { ...file, target: 'moon', saved } })!;
  expect(meta).toMatchObject({ target: 'any', size: 0, mime: 'application/octet-stream' });
  expect(deviceFileStatus(meta, { here: 'desktop', mine: true, savedHere: false })).toMatchObject({
    state: 'pending',
    last: saved[0],
  });
  expect(deviceFileMeantFor({ ...meta, target: 'phone' }, 'desktop')).toBe(false);
  // The same record is refused if a person wrote the message.
  expect(normalizeDeviceFile('user', { device_file: file })).toBeNull();
  // A name that isn't text can't be replaced by a default, so the whole record is refused.
  expect(normalizeDeviceFile('agent', { device_file: { ...file, name: 3 } })).toBeNull();
});
