/*
 * Checks that a note being edited counts as unsaved input just while its draft differs from the
 * text last saved.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { hasUnsavedInput } from '#/library/unsavedInput';
import { useInlineNoteEditor } from './useInlineNoteEditor';

it('counts a changed note as unsaved input until it is saved', () => {
  const onSave = vi.fn();
  const options = { value: 'ألم', canEdit: true, isEditing: true, onBeginEdit() {}, onEndEdit() {}, onSave };
  const { result } = renderHook(() => useInlineNoteEditor(options));
  expect(hasUnsavedInput()).toBe(false);
  act(() => result.current.setDraft('ألم عند البرودة'));
  expect(hasUnsavedInput()).toBe(true);
  // `isEditing` stays true here, so the count can only drop because the draft now equals the saved
  // text.
  act(() => result.current.commit({ exit: false }));
  expect(onSave).toHaveBeenCalledWith('ألم عند البرودة');
  expect(hasUnsavedInput()).toBe(false);
});
