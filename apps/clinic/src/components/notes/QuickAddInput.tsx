/*
 * Renders a text field with an add button, while the text itself stays with the parent. The
 * field's submit event and the button both end in `submit`, which lets only one `onSubmit` run at
 * a time. The component holds its own ref to the field beside the caller's, since it needs the
 * element for the automatic focus and for returning the focus after a press of the button.
 */
import Plus from 'lucide-react-native/icons/plus';
import { type Ref, type RefObject, useCallback, useEffect, useRef } from 'react';
import { TextInput, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon } from '../Button';
import { Icon, type IconComponent } from '../Icon';
import { inputLook } from '../inputLook';
import { placeholderLook } from '../placeholderLook';
import { submitOnEnter } from '../submitOnEnter';
import { useAutoGrowingText } from './useAutoGrowingText';

const FOCUS_DEADLINE_MS = 2_000;
/**
 * With a first attempt at once and one every 120 ms, the last is scheduled at 1,920 ms and runs at
 * about 2,040 ms: 18 attempts at most.
 */
const FOCUS_RETRY_MS = 120;

/** Focuses the field as soon as possible, unless something else has got the focus meanwhile. */
const useAutoFocus = (input: RefObject<TextInput | null>, isWanted: boolean) =>
  useEffect(() => {
    if (!isWanted) return;
    const deadline = Date.now() + FOCUS_DEADLINE_MS;
    let timer: ReturnType<typeof setTimeout>;
    const attempt = () => {
      const focused = globalThis.document?.activeElement;
      // The body is the active element when nothing has the focus, so it doesn't count as held.
      // Without a `document`, as on native platforms, this is false and only the field's own state
      // decides.
      const isHeldElsewhere = Boolean(focused && focused !== document.body && focused !== (input.current as unknown));
      // Success is noticed one attempt later: `focus` is followed by another timer, and the loop
      // ends here once the field has the focus. A field that isn't mounted yet is simply tried
      // again.
      if (input.current?.isFocused() || isHeldElsewhere) return;
      input.current?.focus();
      if (Date.now() < deadline) timer = setTimeout(attempt, FOCUS_RETRY_MS);
    };
    timer = setTimeout(attempt, 0);
    // `timer` is reassigned by each attempt, so this cancels whichever one is pending, and none
    // runs after unmounting.
    return () => clearTimeout(timer);
  }, [input, isWanted]);

type Props = {
  value: string;
  onChangeText: (text: string) => void;
  /** Awaited, so that nothing is added twice. */
  onSubmit: () => unknown;
  placeholder?: string;
  submitLabel: string;
  isSubmitDisabled?: boolean;
  multiline?: boolean;
  autoFocus?: boolean;
  icon?: IconComponent;
  inputRef?: Ref<TextInput>;
  className?: string;
  testID?: string;
  inputTestID?: string;
  submitTestID?: string;
};

/** An input with a button that adds one thing after the other. With `multiline`, the button appears with the text. */
export function QuickAddInput({
  value,
  onChangeText,
  onSubmit,
  placeholder,
  submitLabel,
  isSubmitDisabled = false,
  multiline = false,
  autoFocus = false,
  icon,
  inputRef,
  className,
  testID,
  inputTestID,
  submitTestID,
}: Props) {
  const own = useRef<TextInput>(null);
  // Serves both refs from one callback. It must keep its identity between renders: React calls a
  // changed ref callback with null and then with the element again, so the caller's ref would be
  // detached and attached on each keystroke.
  const setRefs = useCallback(
    (element: TextInput | null) => {
      own.current = element;
      if (typeof inputRef === 'function') inputRef(element);
      else if (inputRef) inputRef.current = element;
    },
    [inputRef],
  );
  useAutoFocus(own, autoFocus);
  // The height is tracked in both modes but applied only with `multiline`. When the parent empties
  // `value` after adding, the box shrinks to one line.
  const { height, onContentSizeChange } = useAutoGrowingText({ text: value });

  // A ref rather than state, because a second press can come before the next render and must
  // already see the change.
  const isRunning = useRef(false);
  const submit = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    // `finally` releases the lock also when `onSubmit` fails; otherwise nothing could be added
    // until the component is mounted anew.
    try {
      await onSubmit();
    } finally {
      isRunning.current = false;
    }
  };

  // Shared by the two places for the button: inside the box with `multiline`, joined to its end
  // without.
  const button = {
    'aria-label': submitLabel,
    isDisabled: isSubmitDisabled,
    testID: submitTestID,
    onPress: () => {
      // The press may have taken the focus from the field. It goes back before the submission
      // starts, so that the next entry can be typed while this one is still being added.
      own.current?.focus();
      void submit();
    },
    children: <ButtonIcon as={Plus} />,
  };

  return (
    <View testID={testID} className={mergeClasses('w-full flex-row', className)}>
      <View
        className={mergeClasses(
          inputLook({}),
          'h-auto min-h-11 flex-1 flex-row items-center gap-2 focus-within:border-primary-600',
          multiline ? 'focus-within:outline-2 focus-within:outline-primary-200' : 'rounded-e-none',
        )}
      >
        {icon && !multiline && <Icon as={icon} className="size-5 text-typography-500" />}
        <TextInput
          ref={setRefs}
          aria-label={placeholder ?? submitLabel}
          testID={inputTestID}
          value={value}
          onChangeText={onChangeText}
          placeholder={placeholder}
          {...placeholderLook}
          autoCapitalize="none"
          multiline={multiline}
          enterKeyHint="send"
          submitBehavior="submit"
          blurOnSubmit={false}
          onSubmitEditing={submit}
          onKeyPress={multiline ? submitOnEnter(submit) : undefined}
          onContentSizeChange={onContentSizeChange}
          // As high as its box, so that a press anywhere in the box focuses it.
          className={mergeClasses(
            'min-w-0 flex-1 text-start font-sans text-base text-typography-900 outline-0',
            multiline ? 'resize-none py-2' : '-my-px h-11',
          )}
          style={multiline ? { height } : undefined}
        />
        {multiline && value !== '' && <Button {...button} size="sm" className="-me-1.5 self-end px-2" />}
      </View>
      {!multiline && <Button {...button} part="last" variant="outline" className="h-auto px-3" />}
    </View>
  );
}
