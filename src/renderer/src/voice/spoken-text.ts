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
    // The first one also says what the transcript had shown before its line broke.
    const words = place === 0 && this.#shown ? textAfter(this.#shown, piece) : piece;
    this.#pieces = setPiece(this.#pieces, place, words);
    return mergePieces(this.#pieces);
  }

  /** The transcript has ended early: pieces follow, from the first word on, and it stays until they are there. */
  startAgain(): void {
    this.#pieces = [this.grow(this.#transcript)];
  }

  rebase(): void {
    this.#shown = this.#transcript;
    // A piece that is still on its way keeps its place: nothing that was said gets lost.
    this.#pieces = this.#pieces.map(() => '');
  }
}
