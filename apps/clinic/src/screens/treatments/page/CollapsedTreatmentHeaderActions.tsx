import { ActionsMenu } from '../../../components/layers/ActionsMenu';
import { CollapsedActions } from '../../../components/tabs/CollapsedActions';
import type { CollapsingHeader } from '../../../components/tabs/headerCollapse';
import type { TreatmentAction } from './useTreatmentActions';

/** Those that the member may do. */
type Props = CollapsingHeader & { actions: readonly TreatmentAction[] };

/** The same in the page's bar, while the row itself is scrolled away. */
export const CollapsedTreatmentHeaderActions = ({ actions, ...collapse }: Props) =>
  actions.length > 0 && (
    <CollapsedActions {...collapse}>
      <ActionsMenu place="bar" actions={actions} testID="collapsed-treatment-menu" />
    </CollapsedActions>
  );
