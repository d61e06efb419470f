/** The text of a note that is being edited, and what of it was saved. Spaces at its ends don't count as changes. */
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

  /** Whether there is a new text to save; an empty one never is. */
  get isUnsaved() {
    const text = this.draft.trim();
    return text !== '' && text !== this.#saved.trim();
  }

  keep() {
    if (!this.isUnsaved) return;
    this.#saved = this.draft.trim();
    this.save(this.#saved);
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
