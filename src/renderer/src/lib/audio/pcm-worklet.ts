/** Runs on the audio thread. Sound that is recorded while the page is busy waits in the port and isn't lost. */

declare const registerProcessor: (name: string, processor: new () => unknown) => void;
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}

const CHUNK_SAMPLES = 2048;

class PcmCapture extends AudioWorkletProcessor {
  #chunk = new Float32Array(CHUNK_SAMPLES);
  #filled = 0;
  #over = false;

  constructor() {
    super();
    // The page sends a message to end the recording. It then gets the unfinished chunk, followed by null.
    this.port.onmessage = () => {
      this.#over = true;
      if (this.#filled > 0) this.port.postMessage(this.#chunk.slice(0, this.#filled));
      this.port.postMessage(null);
    };
  }

  process([input]: Float32Array[][]): boolean {
    if (this.#over) return false;
    const samples = input?.[0];
    if (!samples) return true;
    // The browser delivers 128 samples at a time, so a chunk is always filled exactly.
    this.#chunk.set(samples, this.#filled);
    this.#filled += samples.length;
    if (this.#filled === CHUNK_SAMPLES) {
      this.port.postMessage(this.#chunk, [this.#chunk.buffer]);
      this.#chunk = new Float32Array(CHUNK_SAMPLES);
      this.#filled = 0;
    }
    return true;
  }
}

registerProcessor('pcm-capture', PcmCapture);
