/*
 * Draws the footer for writing a message and hands the trimmed text to `onSend`. The text comes
 * from `useDraft`, which gets the ticket's id, and is measured on each render; the result decides
 * the error shown, the button's state and whether `send` does anything.
 */
import Send from 'lucide-react-native/icons/send';
import { useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { Button, ButtonIcon } from '#/components/Button';
import { validateLength } from '#/components/forms/validators';
import { KeyboardAvoidingFooter } from '#/components/KeyboardAvoidingFooter';
import { submitOnEnter } from '#/components/submitOnEnter';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { useIsTouch } from '#/components/viewport';
import { useDraft } from './useDraft';

const WRITE = 'اكتب رسالتك...';

type Props = { ticketId: string; canSend: boolean; onSend: (text: string) => void };

/** The field for the next message. Enter sends it; on touch devices it begins a new line. */
export function Composer({ ticketId, canSend, onSend }: Props) {
  const isTouch = useIsTouch();
  const input = useRef<TextInput>(null);
  const [text, setText] = useDraft(ticketId);
  // Only the trimmed text is measured and sent, so a field with nothing but spaces counts as
  // empty, while the draft keeps them as typed.
  const message = text.trim();
  const error = validateLength(message);
  const isSendable = canSend && message !== '' && !error;
  const send = () => {
    // Enter calls this function even while the button is disabled, so the condition must hold here
    // too.
    if (!isSendable) return;
    // `message` belongs to the current render, so clearing the draft first doesn't empty what
    // `onSend` gets.
    setText('');
    // After a press on the button, the next message can be typed without touching the field again.
    input.current?.focus();
    onSend(message);
  };
  return (
    <KeyboardAvoidingFooter className="border-outline-200 border-t">
      {error && (
        <Text role="alert" className="px-4 pt-3 text-error-600 text-sm">
          {error}
        </Text>
      )}
      <View className="flex-row items-end gap-2 px-4 py-3">
        <TextBox
          ref={input}
          isInvalid={Boolean(error)}
          multiline
          autoFocus
          value={text}
          onChangeText={setText}
          placeholder={WRITE}
          aria-label={WRITE}
          onKeyPress={isTouch ? undefined : submitOnEnter(send)}
          className="max-h-40 min-h-11 min-w-0 flex-1"
          testID="support-composer"
        />
        <Button aria-label="إرسال" isDisabled={!isSendable} onPress={send} className="w-11 px-0" testID="support-send">
          <ButtonIcon as={Send} className="rtl:-scale-x-100" />
        </Button>
      </View>
    </KeyboardAvoidingFooter>
  );
}
