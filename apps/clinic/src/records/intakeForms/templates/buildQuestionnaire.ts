/*
 * Turns the edited questions of a template back into a questionnaire to be stored. `toItem` first
 * lays the edited fields over each stored question, and the patient's group is put in front. Only
 * when all ids of that result are known can `followAll` walk through it and let `follow` keep,
 * rewrite or drop each condition.
 */
import {
  type AnswerOption,
  type Coding,
  type Condition,
  createEmptyQuestionnaire,
  hasOptions,
  type Questionnaire,
  type QuestionnaireItem,
} from '../questionnaire/questionnaire';
import { codeOfOption } from './codeOfOption';
import type { EditableItem } from './EditableItem';

/** Maps types to others whose answers are compared in the same way. */
const ALIKE: Record<string, string> = { text: 'string', decimal: 'integer', 'open-choice': 'choice' };
const answersAlike = (one: string, other: string) => (ALIKE[one] ?? one) === (ALIKE[other] ?? other);

const codeOf = ({ valueCoding, valueString }: AnswerOption) => valueCoding?.code ?? valueString;

/**
 * An option keeps the code it has; only an empty one is made from the text. `storedCode` travels
 * beside the coding, as it must not be stored.
 */
const toCodings = ({ type, options }: EditableItem): { coding: Coding; storedCode?: string }[] =>
  hasOptions(type)
    ? options
        .filter(({ display }) => display.trim())
        .map(({ code, display, storedCode }) => ({
          coding: { code: code || codeOfOption(display), display },
          storedCode,
        }))
    : [];

const toItem = (edited: EditableItem): QuestionnaireItem => {
  const { linkId, text, type, required, options, stored } = edited;
  // These three are taken out of `kept` because the spreads below only ever add them: a stored
  // `required: true` would otherwise survive being unticked. Conditions and `readOnly` stay in
  // `kept`.
  const { required: _required, answerOption: _answerOption, item: questions, ...kept } = stored ?? {};
  const answerOption: AnswerOption[] = toCodings(edited).map(({ coding }) => ({ valueCoding: coding }));
  return {
    ...kept,
    linkId,
    text,
    type,
    ...(required && { required }),
    ...(hasOptions(type) && options.length > 0 && { answerOption }),
    ...(type === 'group' && questions && { item: questions }),
  };
};

/**
 * The questionnaire of an edited template. Conditions on an option get its new code. Those that can never hold again
 * are dropped, since their question or option is gone, or the question has another type: what depended on them is then
 * asked of everybody.
 */
export const buildQuestionnaire = (name: string, edited: readonly EditableItem[]): Questionnaire => {
  const empty = createEmptyQuestionnaire(name);
  const items = [...(empty.item ?? []), ...edited.map(toItem)];

  // Includes patient fields and questions within groups, since conditions may name these as well.
  const asked = new Set<string>();
  const collectIds = ({ linkId, item }: QuestionnaireItem) => {
    asked.add(linkId);
    item?.forEach(collectIds);
  };
  items.forEach(collectIds);
  const editedById = new Map(edited.map((item) => [item.linkId, item]));

  // Returns a list of one condition or none, for `flatMap`.
  const follow = (condition: Condition): Condition[] => {
    const { question, operator, answerCoding, answerString } = condition;
    if (!asked.has(question)) return [];
    const target = editedById.get(question);
    // Patient fields and nested questions aren't in `editedById`, so conditions on them stay as
    // they are. `exists` doesn't depend on the kind of answer.
    if (!target?.stored || operator === 'exists') return [condition];
    if (!answersAlike(target.stored.type, target.type)) return [];
    const code = answerCoding?.code ?? answerString;
    const offered = toCodings(target);
    // Without the check that `storedCode` is set, a condition without a code, such as one on a
    // number, would match any new option, as both are undefined.
    const coding = offered.find(({ storedCode }) => storedCode && storedCode === code)?.coding;
    if (!coding) {
      const wasOffered = target.stored.answerOption?.some((option) => codeOf(option) === code);
      const isOffered = offered.some((option) => option.coding.code === code);
      // Only `=` becomes impossible when an option goes; `!=` can still hold. A code that never
      // was an option is kept too.
      return operator === '=' && wasOffered && !isOffered ? [] : [condition];
    }
    if (coding.code === code) return [condition];
    // The code goes back into the field it came from, so `aspirin` as an `answerString` is
    // replaced by the new code alone.
    return [{ ...condition, ...(answerCoding ? { answerCoding: coding } : { answerString: coding.code }) }];
  };
  const followAll = ({ enableWhen, enableBehavior, item, ...rest }: QuestionnaireItem): QuestionnaireItem => {
    const conditions = enableWhen?.flatMap(follow) ?? [];
    return {
      ...rest,
      ...(conditions.length > 0 && { enableWhen: conditions, ...(enableBehavior && { enableBehavior }) }),
      ...(item && { item: item.map(followAll) }),
    };
  };
  return { ...empty, item: items.map(followAll) };
};
