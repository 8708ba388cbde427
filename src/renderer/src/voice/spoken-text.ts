import { mergePieces, setPiece, textAfter } from '@/lib/audio/transcript';

/**
 * Builds the text of a dictation from a growing transcript, or from pieces that arrive in any order. Once the person
 * has typed, it returns only words that weren't shown before.
 */
export class SpokenText {
  #pieces: string[] = [];
  /** The text of transcripts that the service has ended by itself. A new transcript continues it. */
  #ended = '';
  #transcript = '';
  #shown = '';

  grow(transcript: string): string {
    this.#transcript = `${this.#ended} ${transcript.trim()}`.trim();
    return this.#unseen(this.#transcript);
  }

  end(transcript: string): string {
    const words = this.grow(transcript);
    this.#ended = this.#transcript;
    return words;
  }

  put(place: number, piece: string): string {
    // The first piece also contains words that were already shown before the stream broke.
    this.#pieces = setPiece(this.#pieces, place, place === 0 ? this.#unseen(piece) : piece);
    return mergePieces(this.#pieces);
  }

  /** Call this when the stream breaks. Its text stays until the recording, uploaded in pieces, has been transcribed. */
  startAgain(): void {
    this.#pieces = [this.#unseen(this.#transcript)];
  }

  #unseen(transcript: string): string {
    return this.#shown ? textAfter(this.#shown, transcript) : transcript.trim();
  }

  rebase(): void {
    this.#shown = this.#transcript;
    // Only emptied, so that pieces that haven't arrived yet keep their position.
    this.#pieces = this.#pieces.map(() => '');
  }
}
