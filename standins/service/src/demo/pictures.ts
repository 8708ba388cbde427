/*
 * Fills a world with generated pictures of lampshades. The files are stored first, because the
 * message needs their records as attachments; then the message is built, each file is linked back
 * to it, and the message is inserted. The drawn bytes are kept per name for the whole process, so
 * further worlds reuse them.
 */
import { storeFile } from '../world/files';
import type { World } from '../world/world';
import { shadePicture } from './files/png';

const SHADES = [
  ['sand', [214, 178, 128]],
  ['koralle', [226, 116, 92]],
  ['ocker', [206, 148, 52]],
  ['moos', [112, 134, 74]],
  ['tanne', [44, 92, 78]],
  ['fjord', [62, 118, 146]],
  ['tinte', [48, 62, 108]],
  ['pflaume', [116, 62, 102]],
  ['rauch', [122, 124, 130]],
  ['kreide', [232, 226, 212]],
] as const;

/** Caches the pictures, because drawing takes a moment and tests start many services. */
const drawn = new Map<string, Uint8Array>();

/**
 * The cache key is the name alone, so a name must always come with the same colour. The result is
 * the cached array itself; don't write to it.
 */
function picture(name: string, colour: readonly [number, number, number]): Uint8Array {
  const bytes = drawn.get(name) ?? shadePicture(colour);
  drawn.set(name, bytes);
  return bytes;
}

/** Adds a message with ten pictures, and two older pictures from the time before channels existed. */
export function addPictures(world: World) {
  const author = world.author('a_ida');
  const attachments = SHADES.map(([name, colour]) =>
    storeFile(world, {
      channelId: 'shop',
      ownerId: 'a_ida',
      name: `schirm-${name}.png`,
      mime: 'image/png',
      bytes: picture(name, colour),
    }),
  );
  const message = {
    id: world.id('msg'),
    channel_id: 'shop',
    thread_root_id: null,
    author,
    content: 'Der Leinenschirm in zehn Farben, alle bei Abendlicht.',
    created_at: new Date(Date.now() - 4 * 24 * 3_600_000).toISOString(),
    edited_at: null,
    mentions: [],
    attachments,
    reply_count: 0,
    meta: null,
  };
  // The message's id didn't exist yet when the files were stored, so the link is added afterwards.
  for (const { id } of attachments) world.files.get(id)!.message_id = message.id;
  world.insert(message);
  // The end is exclusive: this takes 'moos' and 'tanne', which were drawn above and now come from
  // the cache.
  for (const [name, colour] of SHADES.slice(3, 5)) {
    const bytes = picture(name, colour);
    storeFile(world, {
      channelId: 'legacy',
      ownerId: 'u_mira',
      name: `idee-${name}.png`,
      mime: 'image/png',
      bytes,
    });
  }
}
