/*
 * Draws one list row for an operator, with the texts that `clinicOperators` makes for the name and
 * the roles. The row changes nothing itself: a press on its button only calls `onUnassign`, and
 * the parent decides what follows. Without that callback no action is drawn.
 */
import type { ClinicOperator } from '@quorvelane/superadmin-db/answers';
import Headset from 'lucide-react-native/icons/headset';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { operatorName, operatorRoles } from './clinicOperators';

type Props = {
  operator: ClinicOperator;
  /** Absent if the user may not change assignments. */
  onUnassign?: () => void;
  /**
   * Handed on unchanged to the list item. The row doesn't know its own position, so the parent has
   * to choose.
   */
  variant?: 'odd' | 'even';
};

/** An operator who is assigned to the clinic. */
export const OperatorRow = ({ operator, onUnassign, variant }: Props) => (
  <ListDetailItem
    variant={variant}
    media={<Icon as={Headset} className="size-5 text-typography-600" />}
    main={operatorName(operator)}
    sub={operatorRoles(operator)}
    actions={
      onUnassign && (
        <Button
          variant="link"
          action="negative"
          size="xs"
          className="px-0"
          onPress={onUnassign}
          testID={`clinic-operator-unassign-${operator.userId}`}
        >
          <ButtonText>إلغاء التكليف</ButtonText>
        </Button>
      )
    }
    testID={`clinic-operator-${operator.userId}`}
  />
);
