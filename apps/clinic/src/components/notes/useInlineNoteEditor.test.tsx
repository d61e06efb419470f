import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { hasUnsavedInput } from '#/library/unsavedInput';
import { useInlineNoteEditor } from './useInlineNoteEditor';

it('lets nothing restart the application over a note that is being changed', () => {
  const onSave = vi.fn();
  const options = { value: 'ألم', canEdit: true, isEditing: true, onBeginEdit() {}, onEndEdit() {}, onSave };
  const { result } = renderHook(() => useInlineNoteEditor(options));
  expect(hasUnsavedInput()).toBe(false);
  act(() => result.current.setDraft('ألم عند البرودة'));
  expect(hasUnsavedInput()).toBe(true);
  act(() => result.current.commit({ exit: false }));
  expect(onSave).toHaveBeenCalledWith('ألم عند البرودة');
  expect(hasUnsavedInput()).toBe(false);
});
