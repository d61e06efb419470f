/*
 * Edits the name of a file without its extension and reports the result. Enter goes to `submit`,
 * Escape to `cancel` and a blur to `leave`; whatever ends the renaming passes through `finish`,
 * which lets only the first ending through. An invalid name keeps the field open with an error on
 * Enter, but cancels on blur.
 */
import { useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import { joinDocumentName, validateDocumentStem } from '#/library/files/documentNames';
import { mergeClasses } from '#/utils/mergeClasses';
import { inputLook } from '../inputLook';
import { selectOnFocus } from '../selectOnFocus';
import { submitOnEnter } from '../submitOnEnter';
import { Text } from '../Text';
import { noItemClick } from './noItemClick';

/** The menu that started the renaming takes the focus when it closes: a blur this early isn't the user's. */
const FOCUS_IS_TAKEN_MS = 250;

type Props = {
  /** The name without its extension, which nobody changes. */
  initialStem: string;
  extension: string;
  onCommit: (name: string) => void;
  onCancel: () => void;
  variant: 'grid' | 'list';
  testID?: string;
};

/** Changes a file's name in its place. It calls `onCommit` or `onCancel` once; the caller then unmounts it. */
export function InlineRenameInput({ initialStem, extension, onCommit, onCancel, variant, testID }: Props) {
  const [stem, setStem] = useState(initialStem);
  const [error, setError] = useState('');
  // Also the key of the text field: raising it to 2 mounts a new one, whose `autoFocus` takes the
  // focus back. The typed name and the error are kept here, so they outlast that.
  const [attempt, setAttempt] = useState(1);
  const [shownAt] = useState(() => performance.now());
  // A ref, since a blur may follow Enter before the next render, when a state would still have its
  // old value.
  const isFinished = useRef(false);
  const align = variant === 'grid' ? 'text-center' : 'text-right';

  const finish = (tell: () => void) => {
    if (isFinished.current) return;
    isFinished.current = true;
    tell();
  };
  const cancel = () => finish(onCancel);
  // Both names are joined in the same way before they are compared, so an unchanged name is
  // reported as a cancellation, not as a commit.
  const save = () => {
    const name = joinDocumentName(stem, extension);
    finish(() => (name === joinDocumentName(initialStem, extension) ? onCancel() : onCommit(name)));
  };
  const submit = () => {
    const fault = validateDocumentStem(stem, extension);
    if (fault) setError(fault);
    else save();
  };
  // A first blur at 100 ms brings the field back; a second one is taken as meant, even at 100 ms,
  // so the focus can't be fought over endlessly.
  const leave = () => {
    if (attempt === 1 && performance.now() - shownAt < FOCUS_IS_TAKEN_MS) setAttempt(2);
    else if (validateDocumentStem(stem, extension)) cancel();
    else save();
  };

  return (
    <View {...noItemClick} className="gap-1">
      <TextInput
        key={attempt}
        autoFocus
        {...selectOnFocus()}
        multiline
        numberOfLines={2}
        aria-label="اسم الملف"
        aria-invalid={error !== ''}
        testID={testID}
        value={stem}
        onChangeText={(text) => {
          // The field has several lines only for wrapping. A pasted run of line breaks becomes one
          // space, as a name has a single line.
          setStem(text.replace(/[\r\n]+/g, ' '));
          setError('');
        }}
        enterKeyHint="done"
        submitBehavior="submit"
        blurOnSubmit={false}
        onSubmitEditing={submit}
        onKeyPress={(event) => (event.nativeEvent.key === 'Escape' ? cancel() : submitOnEnter(submit)(event))}
        onBlur={leave}
        className={mergeClasses(
          inputLook({ isInvalid: error !== '' }),
          'h-14 resize-none px-1.5 py-0.5 text-sm leading-6',
          align,
        )}
      />
      {error !== '' && (
        <Text role="alert" className={mergeClasses('text-error-600 text-xs', align)}>
          {error}
        </Text>
      )}
    </View>
  );
}
