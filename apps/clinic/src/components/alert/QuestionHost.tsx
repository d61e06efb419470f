/*
 * Draws the first question of a shared queue as a dialog and takes it off once it is answered or
 * dismissed, which brings up the next. `QuestionHost` chooses the question and `QuestionDialog`
 * holds the typed text, arranges the buttons and reports the answer. The question leaves the queue
 * before its callback runs.
 */
import { useValue } from '@legendapp/state/react';
import { useId, useRef, useState } from 'react';
import { ScrollView, TextInput, View } from 'react-native';
import type { AlertButton } from '#/device/alert';
import { type Question, questions$ } from '#/device/alert/questions';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonText } from '../Button';
import { inputLook } from '../inputLook';
import { Modal } from '../layers/Modal';
import { placeholderLook } from '../placeholderLook';
import { SensitiveText } from '../sensitive/SensitiveText';
import { Text } from '../Text';
import { useIsMobile } from '../viewport';

/** Shows the questions that the application asks in a dialog of its own. It is mounted once, at the root. */
export function QuestionHost() {
  // Questions wait their turn: those behind the first are not drawn yet. An empty queue gives
  // `undefined`.
  const question = useValue(questions$)[0];
  // The answered question stays drawn while its dialog closes.
  const shown = useRef(question);
  if (question) shown.current = question;
  // Nothing is drawn before the first question. The key gives each question a new dialog, so text
  // typed for one doesn't turn up in the next.
  return shown.current && <QuestionDialog key={shown.current.id} question={shown.current} isOpen={Boolean(question)} />;
}

/** Solid red is for deleting alone. */
const LOOKS = {
  cancel: { variant: 'outline', action: 'secondary' },
  default: { variant: 'solid', action: 'positive' },
  careful: { variant: 'outline', action: 'negative' },
  destructive: { variant: 'solid', action: 'negative' },
  plain: { variant: 'solid', action: 'primary' },
} as const;

/** The number of letters up to which two answers fit side by side on a phone. */
const HALF_A_ROW = 18;

type DialogProps = { question: Question; isOpen: boolean };

function QuestionDialog({ question: { title, about, message, buttons, onDismiss, input }, isOpen }: DialogProps) {
  // `initial` is read once, when the dialog is mounted, which suffices because each question
  // mounts its own.
  const [text, setText] = useState(input?.initial ?? '');
  const isMobile = useIsMobile();
  // Stays empty if all answers are careful or destructive; no button is then picked for the first
  // focus.
  const firstFocus = useRef<View>(null);
  const field = useRef<TextInput>(null);
  // Makes the message the description of the dialog. `Modal` gets the id only if there is a
  // message, as it would otherwise point to nothing.
  const messageId = useId();

  // Called with a button for an answer, and without one when the dialog is closed in another way.
  // Then `onDismiss` runs, and not the `onPress` of a cancel button.
  const answer = (button?: AlertButton) => {
    // The dialog is still drawn while it closes. A second press then must not run the callback
    // again or take another question off the queue.
    if (!isOpen) return;
    // Comes before the callback, so that a callback that throws doesn't leave the question open,
    // and one that asks something new finds this one gone.
    questions$.set((all) => all.slice(1));
    // A question with an input passes its text on, even an empty one; without an input the
    // callback gets `undefined`.
    if (button) button.onPress?.(input ? text : undefined);
    else onDismiss?.();
  };
  // Cancelling comes last in a stack but first in a row, so the two kinds are kept apart.
  const cancels = buttons.filter(({ style }) => style === 'cancel');
  const others = buttons.filter(({ style }) => style !== 'cancel');
  // Three answers are stacked on all screens. Two share a row, unless it is a phone and one of
  // them has 19 letters or more.
  const isStacked = buttons.length > 2 || (isMobile && buttons.some((button) => button.text.length > HALF_A_ROW));
  // This button has the focus at first: Enter must never delete anything.
  const safest = buttons.find(({ style }) => style !== 'destructive' && style !== 'careful');
  // The text is also the key, so the answers to one question need different texts. A button
  // without a style gets the `plain` look.
  const draw = (button: AlertButton) => (
    <Button
      key={button.text}
      ref={button === safest ? firstFocus : undefined}
      {...LOOKS[button.style ?? 'plain']}
      className={isStacked ? 'w-full' : isMobile ? 'flex-1' : 'min-w-28 shrink'}
      onPress={() => answer(button)}
    >
      <ButtonText>{button.text}</ButtonText>
    </Button>
  );

  return (
    <Modal
      isOpen={isOpen}
      onClose={() => answer()}
      title={about ? `${title}: ${about}` : title}
      messageId={message ? messageId : undefined}
      placement="center"
      testID="question-dialog"
      className="max-w-[420px]"
      initialFocusRef={input ? field : firstFocus}
    >
      <ScrollView
        className="shrink grow-0"
        contentContainerClassName="gap-2 px-5 pt-5 pb-4"
        keyboardShouldPersistTaps="handled"
      >
        <View>
          <Text role="heading" className="font-semibold text-lg">
            {title}
          </Text>
          {about ? <SensitiveText className="font-medium">{about}</SensitiveText> : null}
        </View>
        {message ? (
          <Text nativeID={messageId} className="text-typography-700">
            {message}
          </Text>
        ) : null}
        {input && (
          <TextInput
            ref={field}
            aria-label={title}
            value={text}
            onChangeText={setText}
            placeholder={input.placeholder}
            {...placeholderLook}
            className={mergeClasses(inputLook({}), 'mt-2')}
            onSubmitEditing={() => safest && answer(others[0] ?? safest)}
          />
        )}
      </ScrollView>
      <View className={mergeClasses('shrink-0 gap-2 px-5 pb-5', !isStacked && 'flex-row')}>
        {isStacked ? [...others, ...cancels].map(draw) : cancels.map(draw)}
        {!isStacked && !isMobile && <View className="flex-1" />}
        {!isStacked && others.map(draw)}
      </View>
    </Modal>
  );
}
