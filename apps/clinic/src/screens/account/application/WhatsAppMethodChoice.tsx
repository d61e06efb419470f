/*
 * Lets the user pick how WhatsApp chats open on this device. The available methods come from
 * useWhatsAppMethods, and a choice is written straight to an observable, with no save step.
 */
import { PreferenceChoice } from '#/components/preferences/PreferenceChoice';
import { SettingsCard } from '#/components/SettingsCard';
import { useWhatsAppMethods } from '#/components/whatsapp/useOpenWhatsApp';
import { whatsappOpenMethodPreference$ } from '#/library/whatsapp/openWhatsApp';
import { WHATSAPP_METHOD_LABELS } from '#/library/whatsapp/whatsAppMethods';

/** How WhatsApp chats are opened on this device; nothing if there is only one way. */
export function WhatsAppMethodChoice() {
  const { available, resolved, canChoose } = useWhatsAppMethods();
  // With nothing to choose, the whole card is left out, not just its options.
  if (!canChoose) return null;
  return (
    <SettingsCard>
      <PreferenceChoice
        title="فتح واتساب"
        description="يخصّ هذا الجهاز وحده."
        value={resolved}
        options={available.map((method) => {
          // The labels are looked up by method, so each method that can be available needs an
          // entry there.
          const { title, description } = WHATSAPP_METHOD_LABELS[method];
          return { value: method, label: title, description };
        })}
        onChange={(method) => whatsappOpenMethodPreference$.set(method)}
        testID="whatsapp-method"
      />
    </SettingsCard>
  );
}
