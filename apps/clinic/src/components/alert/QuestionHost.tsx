import { useValue } from '@legendapp/state/react';
import { useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import type { AlertButton } from '../../device/alert';
import { type Question, questions$ } from '../../device/alert/questions';
import { mergeClasses } from '../../utils/mergeClasses';
import { Button, ButtonText } from '../Button';
import { inputLook } from '../inputLook';
import { Modal } from '../layers/Modal';
import { Text } from '../Text';
import { useIsMobile } from '../viewport';

/** Shows the questions that the application asks in a dialog of its own. Stands once, at the root. */
export function QuestionHost() {
  const question = useValue(questions$)[0];
  return question ? <QuestionDialog question={question} /> : null;
}

function QuestionDialog({ question: { title, message, buttons, onDismiss, input } }: { question: Question }) {
  const [text, setText] = useState(input?.initial ?? '');
  const isMobile = useIsMobile();
  const firstFocus = useRef<View>(null);
  const field = useRef<TextInput>(null);

  const answer = (button?: AlertButton) => {
    questions$.set((all) => all.slice(1));
    if (button) button.onPress?.(input ? text : undefined);
    else onDismiss?.();
  };
  // Enter must never delete anything.
  const safest = buttons.find((button) => button.style !== 'destructive');
  const draw = (button: AlertButton) => (
    <Button
      key={button.text}
      ref={button === safest ? firstFocus : undefined}
      variant={button.style === 'cancel' ? 'outline' : 'solid'}
      action={button.style === 'destructive' ? 'negative' : 'primary'}
      className={isMobile ? 'flex-1' : 'min-w-28'}
      onPress={() => answer(button)}
    >
      <ButtonText>{button.text}</ButtonText>
    </Button>
  );

  return (
    <Modal
      isOpen
      onClose={() => answer()}
      title={title}
      placement="center"
      testID="question-dialog"
      className="max-w-[420px]"
      initialFocusRef={input ? field : firstFocus}
    >
      <View className="gap-2 px-5 pt-5 pb-4">
        <Text role="heading" className="font-semibold text-lg">
          {title}
        </Text>
        {message ? <Text className="text-typography-700">{message}</Text> : null}
        {input && (
          <TextInput
            ref={field}
            aria-label={title}
            value={text}
            onChangeText={setText}
            placeholder={input.placeholder}
            className={mergeClasses(inputLook({}), 'mt-2')}
            onSubmitEditing={() => safest && answer(buttons.find(({ style }) => style !== 'cancel') ?? safest)}
          />
        )}
      </View>
      <View className={mergeClasses('gap-2 px-5 pb-5', isMobile && buttons.length > 2 ? 'flex-col' : 'flex-row')}>
        {buttons.filter(({ style }) => style === 'cancel').map(draw)}
        {!isMobile && <View className="flex-1" />}
        {buttons.filter(({ style }) => style !== 'cancel').map(draw)}
      </View>
    </Modal>
  );
}
