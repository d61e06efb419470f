/*
 * Lets a signed-in user pick a file, queues it for upload and lists the uploads with their
 * progress and controls. Sending stages the file on the device, inserts its row into the local
 * database and only then queues the transfer. The list is a query over the engine's transfers,
 * refetched whenever the engine reports a change. Pausing, resuming and retrying go straight to
 * the engine and touch no state here.
 */
import { APP_COLLECTIONS, objectPathOf, PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { useQuery } from '@tanstack/react-query';
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../components/Button';
import { ProgressBar } from '../../components/ProgressBar';
import { Text } from '../../components/Text';
import { showToast } from '../../components/toast';
import { pickAddress } from '../../device/pickFile';
import { useSystem } from '../../library/data/liveQueries';
import type { PowerSyncSystem } from '../../library/data/PowerSyncSystem';
import { explainFailure } from '../../library/explainFailure';
import { getOrCreateSessionId } from '../../library/files/getOrCreateSessionId';
import { TransferKind, TransferStatus } from '../../library/files/vocabulary';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { AppTRPCProvider } from '../../library/signedIn/AppTRPCProvider';
import { InitializedSystemProvider } from '../../library/signedIn/InitializedSystemProvider';
import { createId } from '../../utils/createId';
import { Sample } from './Sample';

/**
 * Typed by TransferStatus, so a status added there fails to compile until it has a label here.
 */
const STATES: Record<TransferStatus, string> = {
  queued: 'بانتظار دوره',
  processing: 'يُرسَل الآن',
  succeeded: 'وصل إلى الخادم',
  failed: 'تعذّر إرساله',
  skipped: 'أُلغي',
  paused: 'موقوف مؤقّتًا',
};

/** Sends a file of one's own to the server. Nobody else sees it: no record names it. */
export function TransfersSection() {
  // Uploads needs the user's id and both providers around it, so it is mounted only once there is
  // a session.
  const [session] = useSupabaseSession();
  return (
    <Sample title="ملف في طريقه إلى الخادم">
      {session ? (
        <AppTRPCProvider>
          <InitializedSystemProvider>
            <Uploads userId={session.user.id} />
          </InitializedSystemProvider>
        </AppTRPCProvider>
      ) : (
        <Text className="text-sm text-typography-500">يظهر بعد تسجيل الدخول</Text>
      )}
    </Sample>
  );
}

/**
 * Rejects when any step fails and leaves the message to the caller. The same file id ties together
 * the staged copy, the row and the queued transfer.
 */
const sendFile = async (system: PowerSyncSystem, userId: string) => {
  // With nothing picked, it returns before the try, so there is nothing to let go of.
  const picked = await pickAddress([]);
  if (!picked) return;
  try {
    const collection = APP_COLLECTIONS[PROFILE_PICTURE_COLLECTION];
    // Used twice: objectPathOf derives the storage path from it, and the row spreads it. Both
    // therefore agree on the id and the owner.
    const file = { id: createId(), organization_id: null, owner_user_id: userId };
    const engine = await system.ensureDocuments();
    // First: on a full device, the clinic must hear of no file that nobody has.
    await engine.stageUpload(file.id, picked.address, collection.id);
    // One timestamp for both columns, so a new row has equal created_at and updated_at.
    const now = new Date().toISOString();
    await system.db
      .insertInto('files')
      .values({
        ...file,
        collection: collection.id,
        storage_provider: 'supabase',
        storage_bucket: collection.bucket,
        storage_path: objectPathOf(file, collection),
        mime_type: picked.mimeType ?? 'application/octet-stream',
        upload_status: 'queued',
        upload_initiated_by_session_id: await getOrCreateSessionId(userId),
        created_at: now,
        updated_at: now,
      })
      .execute();
    // Reached only after the insert has succeeded, so no transfer is queued for a file without a
    // row.
    await engine.enqueueUpload(file.id);
  } finally {
    // Runs after success and failure alike, and not before staging has ended, since that reads
    // from the picked address.
    picked.letGo();
  }
};

function Uploads({ userId }: { userId: string }) {
  const system = useSystem();
  const [isSending, setIsSending] = useState(false);
  // The engine is undefined until this resolves, hence the optional calls below. By default
  // TanStack Query pauses queries while offline; "always" lets this one run without a network.
  const { data: engine } = useQuery({
    queryKey: ['gallery', 'documents', system.instanceId],
    queryFn: system.ensureDocuments,
    networkMode: 'always',
  });
  const { data: transfers = [], refetch } = useQuery({
    queryKey: ['gallery', 'transfers', system.instanceId],
    // Awaits the engine itself instead of using the query above, so the two queries may finish in
    // either order.
    queryFn: async () => (await system.ensureDocuments()).listTransfers(),
    networkMode: 'always',
  });
  // Whatever watch returns becomes the effect's cleanup, so it must be the function that stops
  // watching. While there is no engine, the effect does nothing and runs again once it arrives.
  useEffect(() => engine?.watch(() => void refetch()), [engine, refetch]);

  const send = async () => {
    // The catch below turns a failure into a toast, so the button also leaves its loading state
    // after a failed upload.
    setIsSending(true);
    await sendFile(system, userId).catch((error) =>
      showToast({ id: 'upload', tone: 'error', text: explainFailure(error, 'لم يُرسَل الملف') }),
    );
    setIsSending(false);
  };
  const action = (label: string, act: () => unknown) => (
    <Button variant="outline" size="xs" onPress={act}>
      <ButtonText>{label}</ButtonText>
    </Button>
  );
  // Only uploads are listed. A queued one shows an empty bar whatever progress it carries, and the
  // buttons follow the status: pause while queued or processing, resume when paused, retry when
  // failed.
  return (
    <View className="w-full max-w-[480px] items-start gap-4">
      <Button testID="send-file" isLoading={isSending} onPress={send}>
        <ButtonIcon as={CloudUpload} />
        <ButtonText>إرسال ملف</ButtonText>
      </Button>
      {transfers
        .filter(({ kind }) => kind === TransferKind.Upload)
        .map(({ fileId, status, progress }) => (
          <View key={fileId} testID="upload" className="w-full gap-2">
            <View className="min-h-8 flex-row items-center gap-2">
              <Text className="flex-1 text-sm">{STATES[status]}</Text>
              {(status === TransferStatus.Queued || status === TransferStatus.Processing) &&
                action('إيقاف مؤقّت', () => engine?.pauseUpload(fileId))}
              {status === TransferStatus.Paused && action('متابعة', () => engine?.resumeUpload(fileId))}
              {status === TransferStatus.Failed && action('إعادة المحاولة', () => engine?.retryUpload(fileId))}
            </View>
            <ProgressBar value={status === TransferStatus.Queued ? 0 : progress} label="ما أُرسل منه" />
          </View>
        ))}
    </View>
  );
}
