import { useCallback, useEffect, useRef, useState } from 'react';

/** Holds the URL of the screen's latest picture. The URLs of earlier pictures stay valid until it has been loaded. */
export function usePictures() {
  const [frame, setFrame] = useState<string | null>(null);
  const kept = useRef<string[]>([]);
  const release = useCallback((from: number) => {
    for (const address of kept.current.splice(0, kept.current.length - from)) URL.revokeObjectURL(address);
  }, []);
  useEffect(() => () => release(0), [release]);
  const show = useCallback((picture: Blob) => {
    const address = URL.createObjectURL(picture);
    kept.current.push(address);
    setFrame(address);
  }, []);
  return { frame, show, onDrawn: () => release(1) };
}
