/**
 * Builds a table lamp as a binary glTF file in memory. `LAMP` holds the parts as outlines, `turn`
 * rotates an outline into vertices and triangles, and `lampModel` packs the results into one
 * binary buffer beside the JSON that describes it. The JSON refers to the data by list position
 * and byte offset, so it can only be written after the parts have been added.
 */
interface Part {
  /** The points of the outline, from bottom to top. Rotating it around the vertical axis creates the surface. */
  outline: readonly (readonly [radius: number, height: number])[];
  colour: readonly [number, number, number];
  metal: number;
  glow?: readonly [number, number, number];
}

/**
 * One band between two outline points gets 49 × 2 = 98 vertices and 48 × 6 = 288 indices.
 */
const SEGMENTS = 48;

/**
 * A part's position here is also its material number. An outline that starts and ends at radius 0
 * is closed, while the second part stays open at both ends.
 */
const LAMP: Part[] = [
  {
    outline: [
      [0, 0],
      [0.42, 0],
      [0.42, 0.05],
      [0.05, 0.09],
      [0.035, 1.1],
      [0, 1.1],
    ],
    colour: [0.72, 0.52, 0.27],
    metal: 0.9,
  },
  {
    outline: [
      [0.52, 0.95],
      [0.22, 1.55],
    ],
    colour: [0.96, 0.86, 0.7],
    metal: 0,
    glow: [0.55, 0.36, 0.16],
  },
  {
    outline: [
      [0, 1.08],
      [0.09, 1.14],
      [0.11, 1.23],
      [0.07, 1.33],
      [0, 1.36],
    ],
    colour: [1, 0.95, 0.82],
    metal: 0,
    glow: [1, 0.85, 0.55],
  },
];

/**
 * Gives each pair of neighbouring points its own band of vertices, so normals aren't shared and
 * edges stay sharp. Neighbouring points must differ, or the division by `length` gives NaN.
 */
function turn(outline: Part['outline']) {
  const positions: number[] = [];
  const normals: number[] = [];
  const indices: number[] = [];
  for (let i = 0; i + 1 < outline.length; i += 1) {
    const [r0, y0] = outline[i]!;
    const [r1, y1] = outline[i + 1]!;
    const length = Math.hypot(r1 - r0, y1 - y0);
    // The normal is at right angles to the outline. From [0, 0] to [0.42, 0] it is out 0 and up
    // -1, so the bottom of the foot faces down.
    const [out, up] = [(y1 - y0) / length, (r0 - r1) / length];
    const first = positions.length / 3;
    for (let s = 0; s <= SEGMENTS; s += 1) {
      const angle = (s / SEGMENTS) * Math.PI * 2;
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      positions.push(r0 * cos, y0, r0 * sin, r1 * cos, y1, r1 * sin);
      normals.push(out * cos, up, out * sin, out * cos, up, out * sin);
      // The last column repeats the first one's place to close the ring, so no triangles start
      // there.
      if (s === SEGMENTS) continue;
      const at = first + s * 2;
      indices.push(at, at + 1, at + 2, at + 1, at + 3, at + 2);
    }
  }
  return { positions, normals, indices };
}

/**
 * Fills up to a multiple of four bytes, which glTF requires: 10 bytes get 2 more, 8 get none.
 */
const pad = (data: Buffer, fill: number) =>
  Buffer.concat([data, Buffer.alloc((4 - (data.length % 4)) % 4, fill)]);

function block(type: number, data: Buffer) {
  const head = Buffer.alloc(8);
  head.writeUInt32LE(data.length, 0);
  head.writeUInt32LE(type, 4);
  return Buffer.concat([head, data]);
}

/** Creates a binary glTF model of a small table lamp. */
export function lampModel(): Buffer {
  const bytes: Buffer[] = [];
  const bufferViews: object[] = [];
  const accessors: object[] = [];
  let offset = 0;
  // Appends one array to the binary data and returns the number of its accessor, which the
  // primitives use as a reference.
  const add = (data: Float32Array | Uint16Array, type: string, target: number, extra: object = {}) => {
    const part = pad(Buffer.from(data.buffer, data.byteOffset, data.byteLength), 0);
    // `byteLength` leaves out the padding, but `offset` moves on by the padded length.
    bufferViews.push({ buffer: 0, byteOffset: offset, byteLength: data.byteLength, target });
    const count = type === 'VEC3' ? data.length / 3 : data.length;
    const componentType = data instanceof Float32Array ? 5126 : 5123;
    accessors.push({ bufferView: bufferViews.length - 1, componentType, count, type, ...extra });
    bytes.push(part);
    offset += part.length;
    return accessors.length - 1;
  };
  // Indices are stored in 16 bits, so a part may have at most 65,536 vertices. The largest one
  // here has 5 × 98 = 490.
  const primitives = LAMP.map((part, material) => {
    const { positions, normals, indices } = turn(part.outline);
    const single = Float32Array.from(positions);
    // Use the rounded values, because the bounds must exactly match the stored positions.
    const axes = [0, 1, 2].map((axis) => single.filter((_, i) => i % 3 === axis));
    const bounds = {
      min: axes.map((values) => Math.min(...values)),
      max: axes.map((values) => Math.max(...values)),
    };
    return {
      attributes: {
        POSITION: add(single, 'VEC3', 34962, bounds),
        NORMAL: add(Float32Array.from(normals), 'VEC3', 34962),
      },
      indices: add(Uint16Array.from(indices), 'SCALAR', 34963),
      material,
    };
  });
  // Uses the same order as the primitives, which refer to these entries by index. Both sides are
  // drawn because the inside of the open shade is visible.
  const materials = LAMP.map(({ colour, metal, glow }) => ({
    pbrMetallicRoughness: {
      baseColorFactor: [...colour, 1],
      metallicFactor: metal,
      roughnessFactor: metal ? 0.35 : 0.8,
    },
    emissiveFactor: glow ?? [0, 0, 0],
    doubleSided: true,
  }));
  const scene = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0, name: 'Strandlaterne' }],
    meshes: [{ primitives }],
    materials,
    accessors,
    bufferViews,
    buffers: [{ byteLength: offset }],
  };
  // The JSON has to come first, and it is padded with spaces so that it stays valid JSON.
  const body = Buffer.concat([
    block(0x4e4f534a, pad(Buffer.from(JSON.stringify(scene)), 0x20)),
    block(0x004e4942, Buffer.concat(bytes)),
  ]);
  const head = Buffer.alloc(12);
  head.write('glTF', 0, 'latin1');
  head.writeUInt32LE(2, 4);
  // The total includes the 12 bytes of this header.
  head.writeUInt32LE(body.length + 12, 8);
  return Buffer.concat([head, body]);
}
