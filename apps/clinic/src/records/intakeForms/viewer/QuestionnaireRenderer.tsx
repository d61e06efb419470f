import { SubmitOnEnter } from '../../../components/forms/SubmitOnEnter';
import { SensitiveArea } from '../../../components/sensitive/SensitiveText';
import { QuestionnaireItems } from '../fields/QuestionnaireItems';
import type { Questionnaire } from '../questionnaire/questionnaire';

type Props = { questionnaire: Questionnaire; readOnly: boolean };

/** Enter after one answer of many must not save the form and close it, as it does in others. */
const stay = () => undefined;

/** The questions of a form, inside a form that holds the answers. */
export const QuestionnaireRenderer = (props: Props) => (
  <SensitiveArea>
    <SubmitOnEnter onSubmit={stay}>
      <QuestionnaireItems {...props} />
    </SubmitOnEnter>
  </SensitiveArea>
);
