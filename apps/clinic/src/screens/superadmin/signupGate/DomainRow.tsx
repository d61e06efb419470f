/*
 * Draws one blocked domain as a list row, with a menu for lifting the block if the operator may
 * update the gate. The row changes nothing itself: it passes its domain to `onRemove`, and
 * GateManager opens the form for it.
 */
import { arabicLine, isolate, isolateLtr } from '@quorvelane/domain/arabic';
import type { BlockedDomain } from '@quorvelane/superadmin-db/signUpGate';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import LockOpen from 'lucide-react-native/icons/lock-open';
import { IconButton } from '#/components/IconButton';
import { menuParts } from '#/components/layers/MenuParts';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';

const { Item, Icon, Label } = menuParts;
/**
 * Names both the menu and the button that opens it, which shows only an icon.
 */
const MENU = 'خيارات النطاق';

type Props = {
  row: BlockedDomain;
  variant: 'odd' | 'even';
  /**
   * If false, the row has no menu at all, rather than a disabled one.
   */
  canUpdate: boolean;
  onRemove: (domain: string) => void;
};

/** A blocked domain: why, by whom and since when. */
export function DomainRow({ row, variant, canUpdate, onRemove }: Props) {
  const { domain, reason, addedByName, addedByEmail, addedAt } = row;
  const shortDate = useShortDate();
  // No-break spaces keep the date in one line.
  const time = shortDate(addedAt, { withTime: true }).replace(/\s/g, '\u00a0');
  // Whoever added the domain is shown by name, else by email address, else as unknown. Each fact
  // is isolated by itself, because a reason or a name in Latin letters could otherwise change the
  // order of its neighbours in the Arabic line.
  const facts = [reason, addedByName ?? addedByEmail ?? 'غير معروف'].map(isolate);
  return (
    <ListDetailItem
      testID={`blocked-domain-row-${domain}`}
      variant={variant}
      main={isolateLtr(domain)}
      sub={<Text className="text-typography-500 text-xs">{arabicLine([...facts, time].join(' · '))}</Text>}
      actions={
        canUpdate && (
          <ResponsiveMenu
            label={MENU}
            placement="bottom right"
            offset={5}
            trigger={(trigger) => (
              <IconButton
                icon={Ellipsis}
                label={MENU}
                look="row"
                testID={`blocked-domain-menu-${domain}`}
                {...trigger}
              />
            )}
          >
            <Item textValue="رفع الحظر" onPress={() => onRemove(domain)} testID={`unblock-domain-${domain}`}>
              <Icon as={LockOpen} />
              <Label>رفع الحظر</Label>
            </Item>
          </ResponsiveMenu>
        )
      }
    />
  );
}
