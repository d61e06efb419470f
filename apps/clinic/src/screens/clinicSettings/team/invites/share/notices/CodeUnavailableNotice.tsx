/*
 * Explains why the code of an invitation can't be shown and who or what can help. The reason
 * selects the title and subtitle, with a second lookup by readOnlyState for a read-only clinic,
 * and forReader then picks the wording for the user's gender. The reasons that a connection can
 * resolve also get a retry button next to the one that closes.
 */
import KeyRound from 'lucide-react-native/icons/key-round';
import type { FocusRef } from '#/components/layers/Modal.types';
import { forReader, type GenderedText, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import type { CodeUnavailableReason, ReadOnlyState } from '../codeState';
import { ShareNotice } from './ShareNotice';

/**
 * Two pairs of reasons differ in time only: "no_permission" and "forbidden" have held from the
 * start, while "lost_permission" and "withdrawn" came about later, so their titles say "no
 * longer".
 */
const titles: Record<CodeUnavailableReason, string> = {
  unavailable: 'تعذّر عرض رمز الدعوة',
  changed: 'تغيّر رمز هذه الدعوة',
  no_permission: 'لا يمكن عرض رمز الدعوة',
  lost_permission: 'لم يعد بالإمكان عرض رمز الدعوة',
  read_only: 'لا يمكن عرض رمز الدعوة الآن',
  forbidden: 'لا يمكن عرض رمز الدعوة',
  withdrawn: 'لم يعد بالإمكان عرض رمز الدعوة',
};

/**
 * "read_only" is left out because its text depends on the kind of read-only state. Texts without a
 * verb that addresses the reader are plain strings, as they are the same for both genders.
 */
const subtitles: Record<Exclude<CodeUnavailableReason, 'read_only'>, GenderedText> = {
  unavailable: 'لا يُحفظ الرمز على هذا الجهاز، ويلزم الاتصال بالإنترنت لعرضه.',
  changed: 'أُنشئ لها رمز جديد، ويلزم الاتصال بالإنترنت لعرضه.',
  no_permission: gendered(
    'لا تملك صلاحية إضافة أعضاء إلى الفريق. اطلب من مالك العيادة مشاركة هذه الدعوة.',
    'لا تملكين صلاحية إضافة أعضاء إلى الفريق. اطلبي من مالك العيادة مشاركة هذه الدعوة.',
  ),
  lost_permission: gendered(
    'لم تعد تملك صلاحية إضافة أعضاء إلى الفريق. اطلب من مالك العيادة مشاركة هذه الدعوة.',
    'لم تعودي تملكين صلاحية إضافة أعضاء إلى الفريق. اطلبي من مالك العيادة مشاركة هذه الدعوة.',
  ),
  forbidden: gendered(
    'تمنح هذه الدعوة دورًا أو صلاحيات لا تملكها أنت. اطلب مشاركتها من زميل يملكها.',
    'تمنح هذه الدعوة دورًا أو صلاحيات لا تملكينها أنت. اطلبي مشاركتها من زميل يملكها.',
  ),
  withdrawn: gendered(
    'أصبحت هذه الدعوة تمنح دورًا أو صلاحيات لا تملكها أنت. اطلب مشاركتها من زميل يملكها.',
    'أصبحت هذه الدعوة تمنح دورًا أو صلاحيات لا تملكينها أنت. اطلبي مشاركتها من زميل يملكها.',
  ),
};

const readOnlySubtitles: Record<ReadOnlyState, string> = {
  clinic_locked: 'العيادة للقراءة فقط، لأنها ستُحذف قريبًا.',
  record: 'بيانات العيادة للقراءة فقط الآن.',
};

type Props = {
  reason: CodeUnavailableReason;
  /** Why the clinic is read-only, for the reason "read_only". */
  readOnlyState?: ReadOnlyState;
  /**
   * Used only for the reasons that canRetry accepts; for the others no retry button is rendered.
   */
  onRetry: () => void;
  onDone: () => void;
  initialFocusRef: FocusRef;
};

/**
 * The default gives "read_only" a general text if the caller doesn't say why the clinic is
 * read-only.
 */
export function CodeUnavailableNotice({ reason, readOnlyState = 'record', onRetry, onDone, initialFocusRef }: Props) {
  const gender = useReaderGender();
  // The comparison also narrows the type: after it, `reason` is a valid key of `subtitles`, which
  // has no "read_only".
  const subtitle = reason === 'read_only' ? readOnlySubtitles[readOnlyState] : subtitles[reason];
  // Both reasons tell the user to connect to the internet, after which another try can succeed.
  // The others depend on permissions or on the clinic, which a retry doesn't change.
  const canRetry = reason === 'changed' || reason === 'unavailable';
  return (
    <ShareNotice
      testID="invite-code-unavailable"
      stateTestID={`invite-code-unavailable-${reason}`}
      icon={KeyRound}
      title={titles[reason]}
      subtitle={forReader(subtitle, gender)}
      initialFocusRef={initialFocusRef}
      primary={{ label: 'حسنًا', onPress: onDone, testID: 'invite-code-done' }}
      secondary={canRetry ? { label: 'إعادة المحاولة', onPress: onRetry, testID: 'invite-code-retry' } : undefined}
    />
  );
}
