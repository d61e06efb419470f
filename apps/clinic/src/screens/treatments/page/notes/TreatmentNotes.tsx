/*
 * Lists a treatment's notes from a live query, below a header with the field for a new one and the
 * treatment's own description. Which note is being edited is kept here and handed to the rows,
 * which report back when editing begins or ends. When there are no notes, the space below the
 * header depends on the description and on whether the first sync has completed.
 */
import NotebookPen from 'lucide-react-native/icons/notebook-pen';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { PageList } from '#/components/lists/PageList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveSuspenseQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { createBuildTreatmentNotesQuery } from '#/records/treatments/notes/createBuildTreatmentNotesQuery';
import { treatmentWriteAbilities } from '#/records/treatments/treatmentAbilities';
import { usePageTreatment } from '../pageTreatment';
import { NewNote } from './NewNote';
import { TreatmentNote } from './TreatmentNote';

const icon = stateIcon(NotebookPen);

type Note = RowOf<typeof createBuildTreatmentNotesQuery>;
const keyOf = ({ id }: Note) => id;

/** What was noted while a treatment went on, the latest first. */
export function TreatmentNotes() {
  // The treatment's own `notes` column is a single text, renamed here to keep it apart from the
  // note rows that the query returns.
  const { id, notes: description, isOwn } = usePageTreatment();
  // Stays the same between renders, such as those caused by opening a note, and changes only with
  // the treatment.
  const build = useMemo(() => createBuildTreatmentNotesQuery(id), [id]);
  const { data } = useLiveSuspenseQuery(build, 'treatment:notes');
  // Takes away the field, and also the hint in the empty state that points to it.
  const { ok: canAdd } = useCan(treatmentWriteAbilities(isOwn).add);
  // Before the first sync has completed, an empty result does not prove that there are no notes,
  // so the empty state says so only afterwards. With a description present neither message
  // appears.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // Holds a single id, so opening one note closes the one before; undefined means that none is
  // open. It lives above the rows because a long list may discard a row and draw it again, which
  // would lose state kept inside it.
  const [editedId, setEditedId] = useState<string>();
  return (
    <PageList
      rows={data}
      keyOf={keyOf}
      placeKey={`treatment-notes:${id}`}
      estimatedItemSize={72}
      ListHeaderComponent={
        <View className="max-w-3xl gap-4 px-edge pt-4 pb-2">
          {canAdd && <NewNote treatmentId={id} />}
          {description ? (
            <View className="gap-0.5">
              <Text className="text-typography-500 text-xs">ملاحظات المعالجة</Text>
              <SensitiveText>{description}</SensitiveText>
            </View>
          ) : null}
        </View>
      }
      ListEmptyComponent={
        description ? undefined : !isSynced ? (
          <FirstSyncState variant="compact" name="الملاحظات" />
        ) : (
          <NonIdealState
            variant="compact"
            className="max-w-3xl py-6"
            icon={icon}
            title="لا ملاحظات بعد"
            subtitle={canAdd ? 'ما يُكتب أعلاه عن الجلسة يجده كل من يتابع المعالجة.' : undefined}
          />
        )
      }
      renderItem={({ item }) => (
        <TreatmentNote
          note={item}
          isEditing={item.id === editedId}
          // A note that could not be saved ends only its own editing: the next one may be open by then.
          onEditingChange={(isEditing) =>
            setEditedId((edited) => (isEditing ? item.id : edited === item.id ? undefined : edited))
          }
        />
      )}
    />
  );
}
