/*
 * Shows the clinic's colour and saves a new one for all members. The displayed value comes from
 * the stored preference and not from the click, so a failed save leaves the old colour in view.
 * Members without the edit permission still see the colour, but with the field disabled and the
 * reason below it.
 */
import { View } from 'react-native';
import { useRefusalText } from '#/components/permissions/useRefusalText';
import { CLINIC_PREFERENCE_COPY } from '#/components/preferences/clinicPreferenceCopy';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { PrimaryColorField } from '#/components/preferences/PrimaryColorField';
import { Text } from '#/components/Text';
import { tellFailure } from '#/components/tellFailure';
import { useCan } from '#/library/permissions/useCan';
import { useOrganizationPrimaryColor } from '#/library/theme/useOrganizationPrimaryColor';
import { useUpdateOrganizationPrimaryColor } from '#/library/theme/useUpdateOrganizationPrimaryColor';
import { useTracking } from '#/library/tracking/useTracking';

const { title, description } = CLINIC_PREFERENCE_COPY.primaryColor;

/** The clinic's colour, the only setting of this page that applies to all members. */
export function PrimaryColorRow() {
  const { ok: canEdit, reasons } = useCan({ on: 'organization_settings', action: 'edit' });
  // Built on every render even though it is shown only when editing is refused, because a hook may
  // not be called conditionally.
  const refusal = useRefusalText(
    reasons,
    'هذا الخيار يطبَّق على جميع أعضاء العيادة، ويتطلّب تغييره صلاحية تعديل إعدادات العيادة.',
  );
  const color = useOrganizationPrimaryColor();
  const { mutateAsync: save } = useUpdateOrganizationPrimaryColor();
  const { trackEvent } = useTracking();

  const choose = async (chosen: string) => {
    // tellFailure takes the running save and the message for a failure. Its result gates the
    // event, so a colour that could not be stored is not tracked.
    const isSaved = await tellFailure('PrimaryColor', save(chosen), 'تعذّر حفظ لون العيادة');
    if (isSaved) trackEvent('settings:changed_primary_color', { color: chosen });
  };

  return (
    <View className="gap-3">
      <PreferenceHeading title={title} description={description} />
      <PrimaryColorField value={color} onChange={choose} isEnabled={canEdit} />
      {!canEdit && <Text className="text-typography-500 text-xs">{refusal}</Text>}
    </View>
  );
}
