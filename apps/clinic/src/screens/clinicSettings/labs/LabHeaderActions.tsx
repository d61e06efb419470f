/*
 * Splits the actions of a lab between icon buttons and an overflow menu. The first call and the
 * first WhatsApp action become buttons, and the rest goes to the menu, less the actions that the
 * user may not perform. While the lab is undefined, whatever `useLabActions` returns is treated
 * the same way.
 */
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { HoverOnlyTooltip } from '#/components/layers/Tooltip';
import { useFormattedPhoneNumber } from '#/components/phone/PhoneNumber';
import { showCopiedToast } from '#/components/phone/usePhoneContact';
import { useCan } from '#/library/permissions/useCan';
import { type ActionLab, EDIT_LABS, type LabAction, useLabActions } from '#/records/labs/lab/useLabActions';

const isContact = ({ type }: LabAction) => type === 'phone' || type === 'whatsapp';

type Props<Lab> = { lab: Lab | undefined; onEdit: (lab: Lab) => void };

/** The actions for a lab: buttons for its first phone number, and a menu for all others. */
export function LabHeaderActions<Lab extends ActionLab>({ lab, onEdit }: Props<Lab>) {
  const { actions } = useLabActions(lab, { onEdit, onCopied: showCopiedToast });
  const { ok: canEdit } = useCan(EDIT_LABS);
  const formatPhone = useFormattedPhoneNumber();

  // Keeps an action only if it is the first of its type. With the types phone, whatsapp, copy,
  // phone, the actions at 0 and 1 become buttons and the second phone action at 3 goes to the
  // menu.
  const buttons = actions.filter(
    (action, index) => isContact(action) && actions.findIndex(({ type }) => type === action.type) === index,
  );
  // Compares by reference, which works because `buttons` holds the same objects. Actions with an
  // ability are left out here without the edit permission, so the menu below can clear `ability`,
  // and no menu appears when nothing remains.
  const others = actions.filter((action) => !buttons.includes(action) && (canEdit || !action.ability));
  // More than one copy action means several numbers, and only then do the labels in the menu
  // include the number to tell them apart.
  const hasSeveralNumbers = others.filter(({ type }) => type === 'copy').length > 1;
  // The first action that needs a permission is set apart from those before it, unless it already
  // leads the menu and has nothing to be separated from.
  const firstChange = others.find(({ ability }) => ability);
  return (
    <View className="flex-row items-center gap-2">
      {buttons.map(({ type, label, icon, onPress }) => (
        <HoverOnlyTooltip key={type} label={label}>
          {(props) => (
            <IconButton
              {...props}
              look="outline"
              icon={icon}
              label={label}
              onPress={onPress}
              testID={`lab-header-${type}`}
            />
          )}
        </HoverOnlyTooltip>
      ))}
      {others.length > 0 && (
        <ActionsMenu
          place="bar"
          actions={others.map((action) => ({
            ...action,
            ability: undefined,
            label: action.phone && hasSeveralNumbers ? `${action.label} ${formatPhone(action.phone)}` : action.label,
            isDestructive: action.actionType === 'negative',
            isApart: action === firstChange && others[0] !== action,
          }))}
          testID="lab-header-ellipsis"
        />
      )}
    </View>
  );
}
