/**
 * Converts values to text and back, to send them between a page and the application process. Like Electron's
 * structured clone, it keeps typed arrays, dates and `undefined`, which Playwright would change.
 *
 * The function is also sent to pages as source text, so it can't use anything from outside itself.
 */
export function makeWire() {
  // One entry in a flat table of objects. The text holds the root value and this table, and
  // objects refer to each other by index, so cycles and shared references survive. For example, `{
  // a: undefined }` becomes `[{"r":0},[["o",[["a",{"u":1}]]]]]`.
  type Node = [kind: string, ...rest: unknown[]];
  const refusal = () => new Error('An object could not be cloned.');

  const toBase64 = (bytes: Uint8Array): string => {
    if (typeof Buffer !== 'undefined' && typeof Buffer.from === 'function') {
      return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64');
    }
    let text = '';
    // Engines limit the number of arguments of a call, so the bytes are spread in pieces of
    // 32,768. An array of 70,000 bytes takes three turns, the last with 4,464.
    for (let at = 0; at < bytes.length; at += 0x8000) {
      text += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
    }
    return btoa(text);
  };
  // The result fills a buffer of its own from start to end, which lets `decode` use `bytes.buffer`
  // directly.
  const fromBase64 = (text: string): Uint8Array<ArrayBuffer> => {
    const binary = atob(text);
    const bytes = new Uint8Array(binary.length);
    for (let at = 0; at < binary.length; at += 1) bytes[at] = binary.charCodeAt(at);
    return bytes;
  };

  function encode(root: unknown): string {
    const nodes: Node[] = [];
    const seen = new Map<object, number>();

    // Returns something that JSON can hold. Values that JSON would lose go into a box with a
    // one-letter key, and objects become a reference. A box can't be confused with an object from
    // the input, because those are replaced by references.
    const put = (value: unknown): unknown => {
      if (value === null || typeof value === 'string' || typeof value === 'boolean') return value;
      // JSON would turn NaN and the infinities into null, and -0 into 0. A template string also
      // drops the sign of -0, so that case is spelled out.
      if (typeof value === 'number') {
        return Number.isFinite(value) && !Object.is(value, -0)
          ? value
          : { n: Object.is(value, -0) ? '-0' : `${value}` };
      }
      if (value === undefined) return { u: 1 };
      if (typeof value === 'bigint') return { b: `${value}` };
      if (typeof value !== 'object') throw refusal();
      const known = seen.get(value);
      if (known !== undefined) return { r: known };
      const index = nodes.length;
      // The index and the entry must exist before `describe` reads the contents. A cycle then
      // finds its own index, and nested objects take the indexes after it.
      seen.set(value, index);
      const node: Node = ['o'];
      nodes.push(node);
      describe(value, node);
      return { r: index };
    };

    const describe = (value: object, node: Node): void => {
      const fill = (...parts: Node) => node.splice(0, node.length, ...parts);
      // `Array.from` visits holes too, so they arrive as `undefined`.
      if (Array.isArray(value)) fill('a', Array.from(value, put));
      else if (ArrayBuffer.isView(value)) {
        // A view may cover only part of its buffer, and only that part is sent.
        const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
        // `toString` returns the built-in type, so that a Buffer arrives as a Uint8Array.
        const name = Object.prototype.toString.call(value).slice(8, -1);
        fill('v', name, toBase64(bytes));
      } else if (value instanceof ArrayBuffer) fill('v', 'ArrayBuffer', toBase64(new Uint8Array(value)));
      else if (value instanceof Date) fill('d', put(value.getTime()));
      else if (value instanceof RegExp) fill('x', value.source, value.flags);
      else if (value instanceof Map)
        fill(
          'm',
          Array.from(value, ([key, item]) => [put(key), put(item)]),
        );
      else if (value instanceof Set) fill('s', Array.from(value, put));
      else if (value instanceof Error) fill('e', value.name, value.message, value.stack ?? '');
      else {
        // Instances of ordinary classes pass this check, too. They arrive as plain objects with
        // their own enumerable properties.
        const tag = Object.prototype.toString.call(value);
        // Promises, DOM nodes, files and similar objects can't be copied.
        if (tag !== '[object Object]') throw refusal();
        fill(
          'o',
          Object.entries(value).map(([key, item]) => [key, put(item)]),
        );
      }
    };

    const value = put(root);
    return JSON.stringify([value, nodes]);
  }

  function decode(text: string): unknown {
    const [root, nodes] = JSON.parse(text) as [unknown, Node[]];
    const made: unknown[] = [];

    const get = (value: unknown): unknown => {
      if (value === null || typeof value !== 'object') return value;
      const box = value as { u?: 1; n?: string; b?: string; r?: number };
      if (box.u) return undefined;
      if (box.n !== undefined) return Number(box.n);
      if (box.b !== undefined) return BigInt(box.b);
      return node(box.r as number);
    };

    // Builds an object at its first reference and returns the same one afterwards, so shared
    // references stay shared.
    const node = (index: number): unknown => {
      if (index in made) return made[index];
      const [kind, first, second, third] = nodes[index] as [string, unknown, unknown, unknown];
      // Containers are kept while they are still empty. A cycle then gets the unfinished
      // container, where it would otherwise recurse without end.
      const keep = <T>(value: T): T => {
        made[index] = value;
        return value;
      };
      switch (kind) {
        case 'a': {
          const list = keep<unknown[]>([]);
          for (const item of first as unknown[]) list.push(get(item));
          return list;
        }
        case 'v': {
          const bytes = fromBase64(second as string);
          if (first === 'ArrayBuffer') return keep(bytes.buffer);
          const views = globalThis as unknown as Record<string, new (buffer: ArrayBuffer) => unknown>;
          // The name is that of a global constructor, such as `Float32Array`, which makes three
          // numbers of twelve bytes.
          return keep(new views[first as string]!(bytes.buffer));
        }
        case 'd':
          return keep(new Date(get(first) as number));
        case 'x':
          return keep(new RegExp(first as string, second as string));
        case 'm': {
          const map = keep(new Map());
          for (const [key, item] of first as [unknown, unknown][]) map.set(get(key), get(item));
          return map;
        }
        case 's': {
          const set = keep(new Set());
          for (const item of first as unknown[]) set.add(get(item));
          return set;
        }
        case 'e': {
          const kinds: Record<string, ErrorConstructor> = { TypeError, RangeError, SyntaxError, URIError };
          const error = keep(new (kinds[first as string] ?? Error)(second as string));
          // Replaces the stack of this place with the one from the sender.
          error.stack = third as string;
          return error;
        }
        default: {
          const record = keep<Record<string, unknown>>({});
          for (const [key, item] of first as [string, unknown][]) {
            // A key `__proto__` must not change the prototype.
            Object.defineProperty(record, key, {
              value: get(item),
              enumerable: true,
              configurable: true,
              writable: true,
            });
          }
          return record;
        }
      }
    };

    return get(root);
  }

  return { encode, decode };
}

export const wire = makeWire();
