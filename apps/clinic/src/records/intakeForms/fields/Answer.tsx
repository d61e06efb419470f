/*
 * Shows one questionnaire item with the answer held by the surrounding form. A missing answer
 * becomes a dash; otherwise the answer appears either as a marked row of options or as a single
 * text, which is the matching option's label or the value formatted by its type. Options are
 * matched by the answer's string form, so booleans and numbers are compared as text too.
 */
import { View } from 'react-native';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import { isoToPlainDateTime, momentOf, noonOf, plainDateFromStored } from '#/utils/plainDates';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import { isAnswered, type ResponseValue } from '../questionnaire/questionnaireResponse';
import { nameAnswer } from './answerNames';
import { type ChoiceOption, includeAnswer, OTHER, toChoiceOptions, YES_OR_NO } from './answerOptions';
import { writeNumber } from './writeNumber';

/**
 * Returns a formatter bound to the current locale. It goes by the value first and the item's type
 * second, and whatever it can't format is returned as plain text.
 */
const useWriteAnswer = () => {
  const { numberFormatter, regularFormatter } = useLocale();
  const shortDate = useShortDate();
  return (type: string, answer: ResponseValue): string => {
    const text = String(answer);
    // Numbers are recognised by their runtime type, whatever the item's type says.
    if (typeof answer === 'number') return writeNumber(answer, numberFormatter);
    // A stored date that can't be read gives a falsy result and falls through to the raw text, so
    // the answer still shows.
    const date = type === 'date' && plainDateFromStored(text);
    if (date) return regularFormatter.format(noonOf(date));
    const dateTime = type === 'dateTime' && isoToPlainDateTime(text);
    return dateTime ? shortDate(momentOf(dateTime), { withTime: true }) : text;
  };
};

type Props = {
  item: QuestionnaireItem;
  /** Shows all options, with the answer marked. */
  hasChoices?: boolean;
};

/** A question with its answer, read-only. */
export function Answer({ item, hasChoices = false }: Props) {
  const answer = useFormValue<NonNullable<ResponseValue>>(nameAnswer(item.linkId));
  const write = useWriteAnswer();
  // Yes-or-no questions take fixed options, so a `true` is found as the string "true" and shown by
  // its label.
  const options = item.type === 'boolean' ? YES_OR_NO : toChoiceOptions(item);
  return (
    <View className="gap-0.5">
      {item.text ? <Text className="text-sm text-typography-500">{item.text}</Text> : null}
      {!isAnswered(answer) ? (
        <>
          <Text aria-hidden className="text-typography-500">
            —
          </Text>
          <Text className="sr-only">بلا إجابة</Text>
        </>
      ) : hasChoices && options.length > 0 ? (
        <Choices options={options} answer={String(answer)} isOpen={item.type === 'open-choice'} />
      ) : (
        <Text>{options.find(({ value }) => value === String(answer))?.label ?? write(item.type, answer)}</Text>
      )}
    </View>
  );
}

type ChoicesProps = { options: readonly ChoiceOption[]; answer: string; isOpen: boolean };

/** All options in a row, with the answer marked, even if it is none of them. */
function Choices({ options, answer, isOpen }: ChoicesProps) {
  // The identity check below relies on getting the same array back when the answer needs no option
  // of its own. Only then does an open question get `OTHER` appended, as one more possible choice;
  // otherwise the answer's own entry already takes that place.
  const answered = includeAnswer(options, answer);
  return (
    <View className="flex-row flex-wrap gap-x-4 gap-y-1">
      {(isOpen && answered === options ? [...options, OTHER] : answered).map(({ value, label }) => {
        // The mark is purely visual, so the options that weren't chosen are hidden from screen
        // readers, which then read out just the answer.
        const isChosen = value === answer;
        return (
          <View key={value} aria-hidden={!isChosen} className="max-w-full flex-row items-center gap-1.5">
            <View
              className={mergeClasses(
                'size-3.5 shrink-0 items-center justify-center rounded-full border',
                isChosen ? 'border-typography-900' : 'border-outline-300',
              )}
            >
              {isChosen && <View className="size-2 rounded-full bg-typography-900" />}
            </View>
            <Text className={mergeClasses('min-w-0 shrink', isChosen ? 'font-medium' : 'text-typography-500')}>
              {label}
            </Text>
          </View>
        );
      })}
    </View>
  );
}
