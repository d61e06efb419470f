/*
 * Builds a sample of each kind of message and shows them as pages that can be turned. The channel
 * and gender chosen in PreviewCaption, the clinic's profile and the server's templates all feed
 * into createSamples and contentOf, whose results MessageBubble draws. The page index is shared by
 * the caption, the pages and the dots, so turning any of them moves the others. Nothing here is
 * saved: the choices last as long as the card is mounted.
 */
import { useValue } from '@legendapp/state/react';
import { REMINDER_KINDS } from '@quorvelane/reminder-messages';
import { useState } from 'react';
import { View } from 'react-native';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { PageDots } from '#/components/tabs/PageDots';
import { TabPages } from '#/components/tabs/TabPages';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useResolvedTheme } from '#/library/theme/themeMode';
import { useOrganizationProfile } from '#/library/user/useOrganizationProfile';
import { useRemindersPreferences } from '#/records/patients/useRemindersPreferences';
import { type PreviewChannel, paletteFor } from './chatThemes';
import { MessageBubble } from './MessageBubble';
import { PreviewCaption } from './PreviewCaption';
import { createSamples, drawSampleTimes, type SampleGender } from './samples';
import { usePreviewTemplates } from './usePreviewTemplates';

/**
 * An upper limit, not a fixed size: on a narrower screen the bubble shrinks with its container.
 */
const WIDTH = 330;

type Props = {
  /** The clinic's number in the messages; only a verified one. */
  clinicPhoneE164?: string;
};

/** Previews of the messages to patients, one page for each kind. */
export function MessagePreviewCard({ clinicPhoneE164 }: Props) {
  const profile = useOrganizationProfile();
  const { leadHours } = useRemindersPreferences();
  const scheme = useResolvedTheme();
  const isOffline = useValue(isTrulyOffline$);
  // Only whether there is a number matters to the query, not which one, since the templates differ
  // by having a contact instruction. The value is undefined until templates arrive, and also if
  // fetching them fails.
  const templates = usePreviewTemplates(Boolean(clinicPhoneE164)).data?.templates;
  const [channel, setChannel] = useState<PreviewChannel>('whatsapp');
  // Can also be null, for a patient whose gender is not recorded.
  const [gender, setGender] = useState<SampleGender>('f');
  const [page, setPage] = useState(0);
  // Drawn once in the initializer, so the sample appointment and sending times stay put when the
  // user changes page, channel or gender.
  const [{ times, now }] = useState(() => ({ times: drawSampleTimes(), now: Date.now() }));

  const samples = createSamples({ ...profile, leadHours, phoneE164: clinicPhoneE164 }, times, now);
  // Keeps the order of REMINDER_KINDS, so one index serves for the kind, its content and its page.
  // Contents are rebuilt on each render and so follow the channel, the gender and newly arrived
  // templates.
  const contents = REMINDER_KINDS.map((kind) => samples.contentOf(kind, { channel, gender, templates }));
  return (
    <SettingsCard>
      <View className="gap-3">
        <PreferenceHeading title="معاينة الرسائل" />
        <PreviewCaption
          kind={REMINDER_KINDS[page] ?? 'reminder'}
          channel={channel}
          onChannelChange={setChannel}
          gender={gender}
          onGenderChange={setGender}
        />
        <View className="w-full self-center" style={{ maxWidth: WIDTH }} testID="message-preview">
          <TabPages keys={REMINDER_KINDS} index={page} onTurn={setPage} isLocked={false} isQuick isFitted>
            {(place) => {
              // Missing for a kind that has no preview under the current choices; that page then
              // shows a short note, and the page count stays the same.
              const content = contents[place];
              return content ? (
                <MessageBubble
                  content={content}
                  sentAtClock={samples.sentAtClock}
                  sentAtDay={samples.sentAtDay}
                  clinicPhoneE164={clinicPhoneE164}
                  width="100%"
                  palette={paletteFor(channel, scheme)}
                  channel={channel}
                  scheme={scheme}
                />
              ) : (
                <Text className="m-auto text-sm text-typography-500">لا معاينة لهذه الرسالة</Text>
              );
            }}
          </TabPages>
        </View>
        <PageDots count={REMINDER_KINDS.length} currentIndex={page} onSelect={setPage} />
        {isOffline && !templates && channel === 'whatsapp' && (
          <Text className="text-typography-500 text-xs">
            أنت غير متصل بالإنترنت: هذه آخر صيغة معتمدة يعرفها التطبيق.
          </Text>
        )}
      </View>
    </SettingsCard>
  );
}
