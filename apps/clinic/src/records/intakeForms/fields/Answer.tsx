import { View } from 'react-native';
import { useFormValue } from '../../../components/forms/fieldKit/useFormValue';
import { readableDigits } from '../../../components/readableDigits';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { mergeClasses } from '../../../utils/mergeClasses';
import { isoToPlainDateTime, momentOf, noonOf, plainDateFromStored } from '../../../utils/plainDates';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import { isAnswered, type ResponseValue } from '../questionnaire/questionnaireResponse';
import { nameAnswer } from './answerNames';
import { type ChoiceOption, toChoiceOptions } from './answerOptions';
import { YES_OR_NO } from './choiceQuestions';
import { writeNumber } from './writeNumber';

const optionsOf = (item: QuestionnaireItem): readonly ChoiceOption[] =>
  item.type === 'boolean' ? YES_OR_NO : toChoiceOptions(item);

const useWriteAnswer = () => {
  const { numberFormatter, regularFormatter, longDateTimeFormatter } = useLocale();
  return (type: string, answer: ResponseValue): string => {
    const text = String(answer);
    if (typeof answer === 'number') return writeNumber(answer, numberFormatter);
    const date = type === 'date' && plainDateFromStored(text);
    if (date) return regularFormatter.format(noonOf(date));
    const dateTime = type === 'dateTime' && isoToPlainDateTime(text);
    return dateTime ? longDateTimeFormatter.format(momentOf(dateTime)) : text;
  };
};

type Props = {
  item: QuestionnaireItem;
  /** Shows what else could have been answered. */
  hasChoices?: boolean;
};

/** An answer to be read, below its question. */
export function Answer({ item, hasChoices = false }: Props) {
  const answer = useFormValue<NonNullable<ResponseValue>>(nameAnswer(item.linkId));
  const write = useWriteAnswer();
  const options = optionsOf(item);
  const chosen = options.find(({ value }) => value === String(answer));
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
        <Choices options={options} chosen={chosen ?? { value: String(answer), label: write(item.type, answer) }} />
      ) : (
        <Text>{readableDigits(chosen?.label ?? write(item.type, answer))}</Text>
      )}
    </View>
  );
}

/** The chosen one is found at a glance, also where it was none of the options. */
const Choices = ({ options, chosen }: { options: readonly ChoiceOption[]; chosen: ChoiceOption }) => (
  <View className="flex-row flex-wrap gap-x-4 gap-y-1">
    {(options.includes(chosen) ? options : [...options, chosen]).map((option) => {
      const isChosen = option === chosen;
      return (
        <View key={option.value} aria-hidden={!isChosen} className="max-w-full flex-row items-center gap-1.5">
          <View
            className={mergeClasses(
              'size-3.5 shrink-0 items-center justify-center rounded-full border',
              isChosen ? 'border-typography-900' : 'border-outline-300',
            )}
          >
            {isChosen && <View className="size-2 rounded-full bg-typography-900" />}
          </View>
          <Text className={mergeClasses('shrink', isChosen ? 'font-medium' : 'text-typography-500')}>
            {option.label}
          </Text>
        </View>
      );
    })}
  </View>
);
