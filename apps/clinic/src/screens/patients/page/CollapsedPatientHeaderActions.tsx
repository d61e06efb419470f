import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import { View } from 'react-native';
import { IconButton } from '../../../components/IconButton';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { CollapsedActions } from '../../../components/tabs/CollapsedActions';
import type { CollapsingHeader } from '../../../components/tabs/headerCollapse';
import { useAbilityChecker } from '../../../library/permissions/abilityChecker';
import type { PatientAction } from '../../../records/patients/actions/usePatientActions';

type Props = CollapsingHeader & Partial<Record<`${'phone' | 'whatsapp' | 'edit' | 'archive'}Action`, PatientAction>>;

/** What stays at hand while a patient's details are scrolled away: call, chat, and a menu with the rest. */
export function CollapsedPatientHeaderActions({
  phoneAction,
  whatsappAction,
  editAction,
  archiveAction,
  ...collapse
}: Props) {
  const checker = useAbilityChecker();
  const buttons = [phoneAction, whatsappAction].filter((action) => action !== undefined);
  const entries = [editAction, archiveAction].filter(
    (action) => action !== undefined && (!action.ability || checker?.check(action.ability).ok),
  ) as PatientAction[];
  if (buttons.length + entries.length === 0) return null;
  return (
    <CollapsedActions {...collapse}>
      {buttons.map(({ id, type, icon, label, onPress }) => (
        <IconButton
          key={id}
          look="outline"
          icon={icon}
          label={label}
          testID={`collapsed-patient-${type}`}
          onPress={onPress}
        />
      ))}
      {entries.length > 0 && (
        <ResponsiveMenu
          placement="bottom"
          onAction={(key) => entries.find(({ id }) => id === key)?.onPress()}
          trigger={(props) => (
            <IconButton
              look="outline"
              icon={EllipsisVertical}
              label="خيارات"
              testID="collapsed-patient-menu"
              {...props}
            />
          )}
        >
          {({ Item, Icon, Label }) =>
            entries.map(({ id, icon, iconWrapperClassName, label, actionType }) => (
              <Item
                key={id}
                textValue={label}
                isDestructive={actionType === 'negative'}
                testID={`collapsed-patient-${id}`}
              >
                <View className={iconWrapperClassName}>
                  <Icon as={icon} />
                </View>
                <Label>{label}</Label>
              </Item>
            ))
          }
        </ResponsiveMenu>
      )}
    </CollapsedActions>
  );
}
