/*
 * Shows one system alert as a list row with a coloured level badge, its message and, if it has
 * one, its expiry. The row deletes nothing itself: when `onDelete` is given, it gains a menu whose
 * single entry asks for confirmation and then passes the alert's id to that handler.
 */
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Badge, type BadgeTone } from '#/components/Badge';
import { IconButton } from '#/components/IconButton';
import { menuParts } from '#/components/layers/MenuParts';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { useShortDate } from '#/library/locale/useShortDate';
import { labelOf } from '../labelOf';
import { ALERT_LEVEL_LABELS } from './alertForm';
import type { SystemAlertListItem } from './useSystemAlertsAdminList';

/**
 * Keyed by plain strings, so a level without an entry is possible; the badge then falls back to
 * the 'info' tone. Note that the level `warn` maps to the tone `warning`.
 */
const TONES: Readonly<Record<string, BadgeTone>> = { info: 'info', warn: 'warning', error: 'error' };

type Props = {
  alert: SystemAlertListItem;
  variant: 'odd' | 'even';
  /** Absent if the operator may not delete alerts. */
  onDelete?: (id: string) => void;
};

/** An alert with its level, text and expiry. */
export function AlertRow({ alert: { id, level, expires_at, translations }, variant, onDelete }: Props) {
  const shortDate = useShortDate();
  // The Syrian Arabic text comes first, then whichever translation is listed first. With no
  // translations at all this is undefined, and the row shows a fixed text saying that there is no
  // message.
  const text = translations.find(({ locale }) => locale === 'ar_SY') ?? translations[0];
  return (
    <ListDetailItem
      testID={`system-alert-row-${id}`}
      variant={variant}
      media={
        // The fixed width aligns the texts of all rows, whatever their levels are.
        <View className="min-w-16 items-stretch">
          <Badge tone={TONES[level] ?? 'info'} className="justify-center">
            {labelOf(ALERT_LEVEL_LABELS, level)}
          </Badge>
        </View>
      }
      main={text?.message ?? '(بلا رسالة)'}
      sub={expires_at && `ينتهي: ${shortDate(expires_at, { withTime: true })}`}
      actions={onDelete && <AlertMenu id={id} onDelete={onDelete} />}
    />
  );
}

const { Item, Icon, Label } = menuParts;

/**
 * A component of its own, so the confirmation hook is used only in rows that have a menu.
 */
function AlertMenu({ id, onDelete }: { id: string; onDelete: (id: string) => void }) {
  const confirmDestructiveAction = useConfirmDestructiveAction();
  // Pressing the menu entry merely opens the dialog. `onDelete` is called from the dialog's
  // destructive action, so dismissing it leaves the alert in place.
  const askToDelete = () =>
    confirmDestructiveAction({
      title: 'حذف التنبيه',
      message: 'لا يمكن استعادة التنبيه بعد حذفه.',
      destructiveActionLabel: 'حذف',
      onDestructiveActionPress: () => onDelete(id),
    });
  return (
    <ResponsiveMenu
      placement="bottom right"
      offset={5}
      trigger={(trigger) => (
        <IconButton icon={Ellipsis} label="خيارات التنبيه" look="row" testID={`system-alert-menu-${id}`} {...trigger} />
      )}
    >
      <Item textValue="حذف التنبيه" isDestructive onPress={askToDelete} testID={`delete-system-alert-${id}`}>
        <Icon as={Trash} />
        <Label>حذف التنبيه</Label>
      </Item>
    </ResponsiveMenu>
  );
}
