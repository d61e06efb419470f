/*
 * Turns stored top-level questions into the flat form that the editor works on, filling gaps with
 * defaults. Each result carries its stored question along, which holds nested questions and
 * conditions.
 */
import { PATIENT_INFO_LINK_IDS, type Questionnaire } from '../questionnaire/questionnaire';
import type { EditableItem } from './EditableItem';

/** The questions that can be edited: all but those about who the patient is. */
export const extractEditableItems = (questionnaire: Questionnaire): EditableItem[] =>
  (questionnaire.item ?? [])
    .filter(({ linkId }) => linkId !== PATIENT_INFO_LINK_IDS.group)
    .map((stored) => ({
      linkId: stored.linkId,
      text: stored.text ?? '',
      type: stored.type || 'string',
      required: stored.required ?? false,
      options: (stored.answerOption ?? []).map(({ valueCoding, valueString = '' }) => {
        // A bare text `sulfa` becomes code, display and `storedCode` alike.
        const { code = '', display } = valueCoding ?? { code: valueString };
        return { code, display: display ?? code, storedCode: code };
      }),
      stored,
    }));
