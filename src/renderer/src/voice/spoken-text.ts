import { joinPiece, mergePieces, setPiece, textAfter } from '@/lib/audio/transcript';

/**
 * What is being said, as one transcript that grows or in pieces that arrive in any order. Once the person has typed
 * in between, it goes on with what they haven't seen yet.
 */
export class SpokenText {
  #pieces: string[] = [];
  /** What the service has ended by itself; a new transcript goes on behind it. */
  #ended = '';
  #transcript = '';
  #shown = '';

  grow(transcript: string): string {
    this.#transcript = joinPiece(this.#ended, transcript);
    return this.#unseen(this.#transcript);
  }

  end(transcript: string): string {
    const words = this.grow(transcript);
    this.#ended = this.#transcript;
    return words;
  }

  put(place: number, piece: string): string {
    // The first one also says what the transcript had shown before its line broke.
    this.#pieces = setPiece(this.#pieces, place, place === 0 ? this.#unseen(piece) : piece);
    return mergePieces(this.#pieces);
  }

  /** The transcript has ended early: pieces follow, from the first word on, and it stays until they are there. */
  startAgain(): void {
    this.#pieces = [this.#unseen(this.#transcript)];
  }

  #unseen(transcript: string): string {
    return this.#shown ? textAfter(this.#shown, transcript) : transcript.trim();
  }

  rebase(): void {
    this.#shown = this.#transcript;
    // A piece that is still on its way keeps its place: nothing that was said gets lost.
    this.#pieces = this.#pieces.map(() => '');
  }
}
