/*
 * Turns the notes in `files_being_added` into one warning sentence per patient. A first live query
 * lists the addings that have notes, `onceAddingIsOver` reports those that are over, and their ids
 * feed a second live query for the files of patients in the current organization. Putting the
 * banner away deletes the notes it shows, and the emptied query result then hides it, so no
 * separate state says whether it is visible.
 */
import { isolate } from '@quorvelane/domain/arabic';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { writeNumberedName } from '#/records/patients/namesakes/readNumberedName';
import { countFiles } from '#/utils/countFiles';
import {
  buildUnfinishedAddingsQuery,
  createBuildInterruptedFilesQuery,
  forgetFilesBeingAdded,
  forgetFilesOfDeletedPatients,
} from './filesBeingAdded';
import { onceAddingIsOver } from './interruptions';

const logger = createLogger('AddDocuments');

/** Names the files that were not added, since the application ended while it was adding them. */
export default function InterruptedFilesBanner() {
  const system = useSystem();
  const { db } = system;
  const { organizationId } = useNullableOrganization();
  const { numberFormatter } = useLocale();
  // A failure is only logged: the second query joins the profiles, so notes without a patient are
  // not shown in any case.
  useEffect(() => {
    if (system.currentStatus.isFirstSyncCompleted)
      forgetFilesOfDeletedPatients(db).catch((error) => logger.warn('Files of deleted patients stay noted', error));
  }, [system, db]);

  const [addingIds, setAddingIds] = useState<readonly string[]>([]);
  // Followed, since another tab may begin to add files later, and be closed in the middle.
  const { data: unfinished } = useLiveQuery(buildUnfinishedAddingsQuery, 'documents:unfinished', { canWait: true });
  // Each change of the list aborts the earlier waits and starts new ones, so the same id can be
  // reported again, and the Set keeps it once. Ids are never taken out: one whose notes are gone
  // simply matches no row.
  useEffect(() => {
    const left = new AbortController();
    for (const { adding_id: id } of unfinished ?? [])
      if (id) onceAddingIsOver(id, () => setAddingIds((others) => [...new Set([...others, id])]), left.signal);
    return () => left.abort();
  }, [unfinished]);

  const { data: files = [] } = useLiveQuery(
    addingIds.length > 0 ? createBuildInterruptedFilesQuery(organizationId, addingIds) : skipToken,
    'documents:interrupted',
  );
  if (files.length === 0) return null;
  // Rows with the same patient share one key, so two files of one patient and one of another give
  // two entries, in the order of each patient's first file.
  const patients = [...new Map(files.map((file) => [file.patient_profile_id, file])).values()];
  const sayLeftOut = (patient: (typeof files)[number]) => {
    const names = files.flatMap(({ patient_profile_id: id, name }) =>
      id === patient.patient_profile_id ? isolate(name ?? '') : [],
    );
    const whose = writeNumberedName(patient, numberFormatter);
    const count = countFiles(names.length, numberFormatter.format);
    return `توقّفت إضافة الملفات إلى وثائق ${whose} قبل أن تكتمل، ولم يُضَف ${count}: ${names.join('، ')}`;
  };
  // Only the files on display are forgotten. Those of another organization, or of an adding that
  // still goes on, keep their notes.
  const ids = files.map(({ id }) => id);
  const putAway = () => void forgetFilesBeingAdded(db, ids);
  return (
    <View role="alert" testID="interrupted-files" className="flex-row items-center gap-3 bg-warning-100 px-4 py-2">
      <Icon as={TriangleAlert} className="size-5 text-warning-700" />
      <ScrollView className="max-h-32 flex-1" contentContainerClassName="gap-1">
        {patients.map((patient) => (
          <SensitiveText key={patient.patient_profile_id} className="text-sm text-warning-900">
            {sayLeftOut(patient)}
          </SensitiveText>
        ))}
      </ScrollView>
      <Button variant="link" onPress={putAway}>
        <ButtonText>حسنًا</ButtonText>
      </Button>
    </View>
  );
}
