import { PlainDateTextField, PlainDateTimeFieldISO } from '../../../components/forms/fieldKit/dateFields';
import { TextAreaField, TextField } from '../../../components/forms/fieldKit/textFields';
import { plainDateFromStored } from '../../../utils/plainDates';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { nameAnswer } from './answerNames';
import { toChoiceOptions } from './answerOptions';
import { ChoiceField, questionField, YesNoField } from './choiceQuestions';
import { NumberField } from './NumberField';
import { OpenChoiceField } from './OpenChoiceField';

/** What answers a question, by its type. */
export function Question({ item }: { item: QuestionnaireItem }) {
  const question = { fieldName: nameAnswer(item.linkId), label: item.text ?? '', isRequired: item.required === true };
  const field = questionField(question);
  const options = toChoiceOptions(item);
  switch (item.type) {
    case 'boolean':
      return <YesNoField {...question} />;
    case 'integer':
    case 'decimal':
      return <NumberField {...question} isWhole={item.type === 'integer'} />;
    case 'date':
      return <PlainDateTextField<ResponseValues> {...field} format={plainDateFromStored} isClearable quickPills={[]} />;
    case 'dateTime':
      return <PlainDateTimeFieldISO<ResponseValues> {...field} isClearable quickPills={[]} />;
    case 'open-choice':
      return <OpenChoiceField {...question} options={options} />;
    case 'choice':
      // Without any option, only a text can answer it.
      return options.length ? (
        <ChoiceField {...question} options={options} />
      ) : (
        <TextField<ResponseValues> {...field} />
      );
    case 'text':
      return <TextAreaField<ResponseValues> {...field} />;
    default:
      return <TextField<ResponseValues> {...field} />;
  }
}
