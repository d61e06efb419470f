import { useCallback, useEffect, useRef, useState } from 'react';
import { useAskBeforeUnload } from '../forms/useAskBeforeUnload';
import { NoteDraft } from './NoteDraft';
import { useAutoGrowingText } from './useAutoGrowingText';

type Options = {
  value: string | null | undefined;
  canEdit: boolean;
  isEditing: boolean;
  onBeginEdit: () => void;
  onEndEdit: () => void;
  onSave: (text: string) => void;
};

/** The state of a note that is edited in place. The list of notes decides which one that is. */
export const useInlineNoteEditor = ({ value, canEdit, isEditing, onBeginEdit, onEndEdit, onSave }: Options) => {
  const latestSave = useRef(onSave);
  latestSave.current = onSave;
  const [note] = useState(() => new NoteDraft(value, (text) => latestSave.current(text)));
  const [draft, showDraft] = useState(note.draft);
  const autoGrow = useAutoGrowingText();
  useAskBeforeUnload(() => isEditing && note.isUnsaved, { outlivesPage: true });

  const setDraft = useCallback(
    (text: string) => {
      note.draft = text;
      showDraft(text);
    },
    [note],
  );

  // Editing that was ended from outside, as by opening another note, keeps what was written.
  const wasEditing = useRef(isEditing);
  useEffect(() => {
    if (wasEditing.current && !isEditing) note.keep();
    wasEditing.current = isEditing;
  }, [isEditing, note]);
  // The same when the note is unmounted with its page, for which browsers cause no blur.
  useEffect(() => () => void (wasEditing.current && note.keep()), [note]);

  return {
    draft,
    setDraft,
    autoGrow,
    beginEditing: () => {
      if (!canEdit) return;
      note.begin(value);
      showDraft(note.draft);
      onBeginEdit();
    },
    commit: ({ exit }: { exit: boolean }) => {
      if (!exit) return note.keep();
      note.finish();
      showDraft(note.draft);
      onEndEdit();
    },
    cancel: () => {
      note.restore();
      showDraft(note.draft);
      onEndEdit();
    },
  };
};

export type InlineNoteEditor = ReturnType<typeof useInlineNoteEditor>;
