import { mergePieces, setPiece, textAfter } from '@/lib/audio/transcript';

/**
 * What is being said, as one transcript that grows or in pieces that arrive in any order. Once the person has typed
 * in between, it goes on with what they haven't seen yet.
 */
export class SpokenText {
  #pieces: string[] = [];
  #transcript = '';
  #shown = '';

  grow(transcript: string): string {
    this.#transcript = transcript;
    return this.#shown ? textAfter(this.#shown, transcript) : transcript.trim();
  }

  put(place: number, piece: string): string {
    this.#pieces = setPiece(this.#pieces, place, piece);
    return mergePieces(this.#pieces);
  }

  rebase(): void {
    this.#shown = this.#transcript;
    // A piece that is still on its way keeps its place: nothing that was said gets lost.
    this.#pieces = this.#pieces.map(() => '');
  }
}
