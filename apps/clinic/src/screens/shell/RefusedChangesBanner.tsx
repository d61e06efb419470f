/*
 * Lists the messages of refused changes until the user dismisses them, and offers to save refused
 * documents. Rows come from a live query and pass through a local list of dismissed ones, so a
 * press takes effect before the database has stored it. The offer to save has its own query, but
 * appears only while the banner has a message to show.
 */
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { saveRefusedLabel } from '#/components/files/saveRefusedLabel';
import { saveRefusedOrTell } from '#/components/files/saveRefusedOrTell';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import {
  createBuildRefusedChangesQuery,
  createBuildRefusedDocumentsQuery,
  saveRefusedChangesSeen,
} from '#/library/data/upload/refusedChanges';

/**
 * Built once for the module, so that each render hands the live query the same function.
 */
const buildRefusedChangesQuery = createBuildRefusedChangesQuery();
const buildRefusedDocumentsQuery = createBuildRefusedDocumentsQuery();

/** Shows which of the user's changes the server refused, and why, and whose working hours the user has overwritten. */
export default function RefusedChangesBanner() {
  const { db } = useSystem();
  const { data = [] } = useLiveQuery(buildRefusedChangesQuery, 'sync:refused-changes');
  // Dismissed messages are hidden at once: after a refused import, the database takes a while to store that.
  const [dismissed, setDismissed] = useState<readonly string[]>([]);
  // Time and message together identify a refusal. The same message refused again at a later time
  // has another key, so it is shown although the earlier one was dismissed.
  const refused = data.filter(({ message, refused_at }) => !dismissed.includes(`${refused_at} ${message}`));
  if (refused.length === 0) return null;
  const messages = refused.map(({ message }) => message ?? '');
  const dismissAll = () => {
    // Adds to the earlier dismissals instead of replacing them: their rows may still be in the
    // query's result and would reappear. The list lasts only while the banner is mounted; after
    // that, the stored mark has to hide them.
    setDismissed([...dismissed, ...refused.map(({ message, refused_at }) => `${refused_at} ${message}`)]);
    void saveRefusedChangesSeen(db, messages);
  };
  return (
    <View role="alert" testID="refused-changes" className="flex-row items-center gap-3 bg-warning-100 px-4 py-2">
      <Icon as={CircleAlert} className="size-5 text-warning-700" />
      <View className="flex-1 gap-1">
        {messages.map((message) => (
          <Text key={message} className="text-sm text-warning-900">
            {message}
          </Text>
        ))}
        <SaveRefusedDocuments />
      </View>
      <Button variant="link" onPress={dismissAll}>
        <ButtonText>حسنًا</ButtonText>
      </Button>
    </View>
  );
}

/**
 * Renders nothing without refused documents. The press hands over the very rows that the label
 * counts.
 */
function SaveRefusedDocuments() {
  const system = useSystem();
  const { data = [] } = useLiveQuery(buildRefusedDocumentsQuery, 'sync:refused-documents');
  if (data.length === 0) return null;
  return (
    <Button
      variant="link"
      className="self-start px-0"
      onPress={() => saveRefusedOrTell(system.files, data)}
      testID="save-refused-documents"
    >
      <ButtonText>{saveRefusedLabel(data.length)}</ButtonText>
    </Button>
  );
}
