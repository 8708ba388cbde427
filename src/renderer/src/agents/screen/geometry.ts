export interface Size {
  width: number;
  height: number;
}

export interface Point {
  x: number;
  y: number;
}

const STEP = 160;

/** In steps, so that a dialog that grows doesn't ask for a new width with every pixel. */
export const streamWidth = (stage: number, pixelRatio: number, remote: number): number =>
  Math.min(remote, Math.ceil((stage * pixelRatio) / STEP) * STEP);

/** Where in the stage the whole picture lies, as large as it can be. */
function fitted(stage: Size, remote: Size) {
  const scale = Math.min(stage.width / remote.width, stage.height / remote.height);
  const [width, height] = [remote.width * scale, remote.height * scale];
  return { scale, left: (stage.width - width) / 2, top: (stage.height - height) / 2 };
}

/** A point of the stage in pixels of the remote screen; none beside the picture. */
export function toRemote(point: Point, stage: Size, remote: Size): Point | null {
  const { scale, left, top } = fitted(stage, remote);
  const x = Math.floor((point.x - left) / scale);
  const y = Math.floor((point.y - top) / scale);
  return x >= 0 && y >= 0 && x < remote.width && y < remote.height ? { x, y } : null;
}
