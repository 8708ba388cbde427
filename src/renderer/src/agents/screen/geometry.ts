export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

const STEP = 160;

/** Returns the width of the pictures to request, rounded up in steps: resizing the dialog then causes few requests. */
export const streamWidth = (stage: number, pixelRatio: number, remote: number): number =>
  Math.min(remote, Math.ceil((stage * pixelRatio) / STEP) * STEP);

/** Returns the scale and position of the picture. It is centred in its element, `stage`, and as large as possible. */
function fitted(stage: Size, remote: Size) {
  const scale = Math.min(stage.width / remote.width, stage.height / remote.height);
  const [width, height] = [remote.width * scale, remote.height * scale];
  return { scale, left: (stage.width - width) / 2, top: (stage.height - height) / 2 };
}

/** Converts a point in the element `stage` to pixels of the remote screen; null outside the picture. */
export function toRemote(point: Point, stage: Size, remote: Size): Point | null {
  const { scale, left, top } = fitted(stage, remote);
  const x = Math.floor((point.x - left) / scale);
  const y = Math.floor((point.y - top) / scale);
  return x >= 0 && y >= 0 && x < remote.width && y < remote.height ? { x, y } : null;
}
