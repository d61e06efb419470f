/*
 * Checks which texts a `NoteDraft` passes to its save function, in which order, and what the draft
 * holds afterwards.
 */
import { expect, it, vi } from 'vitest';
import { NoteDraft } from './NoteDraft';

const edit = (text: string | null) => {
  const save = vi.fn();
  const note = new NoteDraft(text, save);
  note.begin(text);
  return { note, save };
};

it('stores a changed text once, without the spaces around it', () => {
  const { note, save } = edit('ألم عند البرودة');
  note.finish();
  expect(save).not.toHaveBeenCalled();
  note.draft = '  ألم عند الحرارة ';
  note.keep();
  // `keep` has stored the trimmed text already, so `finish` finds no difference and doesn't save
  // again.
  note.finish();
  expect(save.mock.calls).toEqual([['ألم عند الحرارة']]);
});

it('never stores an empty note', () => {
  const { note, save } = edit('الأصل');
  // Once trimmed, this is empty: `keep` skips it, and `finish` restores the original, with no save
  // to take back.
  note.draft = ' ';
  note.keep();
  note.finish();
  expect(save).not.toHaveBeenCalled();
  expect(note.draft).toBe('الأصل');
});

it('restores the original text after intermediate saves', () => {
  const { note, save } = edit('الأصل');
  note.draft = 'جديد';
  note.keep();
  note.restore();
  expect(save.mock.calls).toEqual([['جديد'], ['الأصل']]);
  expect(note.draft).toBe('الأصل');
});
