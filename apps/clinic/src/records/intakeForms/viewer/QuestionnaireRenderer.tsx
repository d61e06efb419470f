import { SensitiveArea } from '#/components/sensitive/SensitiveText';
import { QuestionnaireItems } from '../fields/QuestionnaireItems';
import type { Questionnaire } from '../questionnaire/questionnaire';

type Props = { questionnaire: Questionnaire; readOnly: boolean };

/** The questions of a form, inside a form that holds the answers. */
export const QuestionnaireRenderer = (props: Props) => (
  <SensitiveArea>
    <QuestionnaireItems {...props} />
  </SensitiveArea>
);
