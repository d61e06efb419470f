/*
 * Turns one item of a questionnaire into the field that asks it. The item's `linkId` becomes a
 * field name that the form doesn't take for a path, and the label and the requirement go along to
 * whichever field the type selects. `QuestionnaireItemRenderer` deals with groups and read-only
 * items before it gets here; a group would end up as a text field.
 */
import { PlainDateTextField, PlainDateTimeFieldISO } from '#/components/forms/fieldKit/dateFields';
import { TextAreaField, TextField } from '#/components/forms/fieldKit/textFields';
import { plainDateFromStored } from '#/utils/plainDates';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { nameAnswer } from './answerNames';
import { toChoiceOptions } from './answerOptions';
import { ChoiceField } from './ChoiceField';
import { NumberField } from './NumberField';
import { OpenChoiceField } from './OpenChoiceField';
import { YesNoField } from './YesNoField';

/** The field for a question, by its type. Unknown types get a text field. */
export function Question({ item }: { item: QuestionnaireItem }) {
  const { linkId, text: label = '', type } = item;
  // The `linkId` "1.2" gives the name "id:1%2E2", so its answer isn't nested. A missing `required`
  // counts as optional.
  const question = { name: nameAnswer(linkId), label, isRequired: item.required === true };
  const options = toChoiceOptions(item);
  switch (type) {
    case 'boolean':
      return <YesNoField {...question} />;
    case 'integer':
    case 'decimal':
      // `isWhole` only selects the keyboard: 2.5 can be typed for an integer too, and is then
      // refused by `findFaults`.
      return <NumberField {...question} isWhole={type === 'integer'} />;
    case 'date':
      return (
        <PlainDateTextField<ResponseValues> {...question} format={plainDateFromStored} isClearable quickPills={[]} />
      );
    case 'dateTime':
      return <PlainDateTimeFieldISO<ResponseValues> {...question} isClearable quickPills={[]} />;
    case 'open-choice':
      return <OpenChoiceField {...question} fieldName={question.name} options={options} />;
    case 'choice':
      // Without any options, it can only be answered by text.
      if (options.length > 0) return <ChoiceField {...question} options={options} />;
      return <TextField<ResponseValues> {...question} />;
    case 'text':
      return <TextAreaField<ResponseValues> {...question} />;
    default:
      return <TextField<ResponseValues> {...question} />;
  }
}
