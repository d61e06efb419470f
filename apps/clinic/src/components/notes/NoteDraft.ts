/** What is being written into a note, and what of it was stored. Texts that differ only at their edges are the same. */
export class NoteDraft {
  draft: string;
  #starting: string;
  #saved: string;

  constructor(
    text: string | null | undefined,
    private readonly save: (text: string) => void,
  ) {
    this.draft = text ?? '';
    this.#starting = this.draft;
    this.#saved = this.draft;
  }

  /** The note as it is when editing begins. */
  begin(text: string | null | undefined) {
    this.draft = text ?? '';
    this.#starting = this.draft;
    this.#saved = this.draft;
  }

  /** Stores what was written, if it is new. A note is never emptied this way. */
  keep() {
    const text = this.draft.trim();
    if (!text || text === this.#saved.trim()) return;
    this.#saved = text;
    this.save(text);
  }

  /** Gives the note back the text that it had when editing began. */
  restore() {
    if (this.#saved.trim() !== this.#starting.trim()) {
      this.#saved = this.#starting;
      this.save(this.#starting);
    }
    this.draft = this.#starting;
  }

  /** Ends editing: an empty text means that nothing was to be changed. */
  finish() {
    if (this.draft.trim()) this.keep();
    else this.restore();
  }
}
