import { IconButton } from '../../../components/IconButton';
import { ActionsMenu } from '../../../components/layers/ActionsMenu';
import { CollapsedActions } from '../../../components/tabs/CollapsedActions';
import type { CollapsingHeader } from '../../../components/tabs/headerCollapse';
import type { TreatmentAction } from './useTreatmentActions';

/** Those that the member may do. */
type Props = CollapsingHeader & { actions: readonly TreatmentAction[] };

/** The same in the page's bar, while the row itself is scrolled away. */
export function CollapsedTreatmentHeaderActions({ actions, ...collapse }: Props) {
  const possible = actions.filter(({ isDisabled }) => !isDisabled);
  const payment = possible.find(({ id }) => id === 'payment');
  const others = possible.filter((action) => action !== payment);
  if (possible.length === 0) return null;
  return (
    <CollapsedActions {...collapse}>
      {payment && (
        <IconButton
          look="outline"
          icon={payment.icon}
          label={payment.label}
          testID="collapsed-treatment-payment"
          onPress={payment.onPress}
        />
      )}
      {others.length > 0 && <ActionsMenu place="bar" actions={others} testID="collapsed-treatment-menu" />}
    </CollapsedActions>
  );
}
