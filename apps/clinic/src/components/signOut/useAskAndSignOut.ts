import { type AlertButton, showAlert } from '#/device/alert';
import { CANCEL, confirmAsync } from '#/library/confirmAsync';
import { useSystem } from '#/library/data/liveQueries';
import type { FilesOnlyHere } from '#/library/files/findFilesOnlyHere';
import { TransferKind } from '#/library/files/vocabulary';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useSignOutAndPurge } from '#/library/signOut/useSignOutAndPurge';
import { hasUnsavedInput, tellWhereInputIs } from '#/library/unsavedInput';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { countFiles } from '#/utils/countFiles';
import { settleWithin } from '#/utils/settleWithin';
import { saveRefusedLabel } from '../files/saveRefusedLabel';
import { canLeaveForm } from '../forms/canLeaveForm';
import { hideToast, showToast } from '../toast';
import { countChanges } from './countChanges';

/**
 * What wiping the device would lose: unsent changes of records, unsent files, and documents that the server has refused.
 * If it may lack more than that, nothing is wiped.
 */
type Loss = FilesOnlyHere & { changes: number; hasServerRest: boolean };
const countLoss = ({ changes, unsent, refused }: Loss) => changes + unsent + refused.length;

const SURE = gendered('هل أنت متأكد من رغبتك في تسجيل الخروج؟', 'هل أنتِ متأكدة من رغبتك في تسجيل الخروج؟');

const KEPT = gendered(
  'لم يؤكّد الخادم أن لديه كل ما على هذا الجهاز، لذلك لن يُمسح منه شيء. تبقى بيانات العيادة محفوظة هنا، وتجدها كما هي حين تسجّل الدخول على هذا الجهاز بالحساب نفسه.',
  'لم يؤكّد الخادم أن لديه كل ما على هذا الجهاز، لذلك لن يُمسح منه شيء. تبقى بيانات العيادة محفوظة هنا، وتجدينها كما هي حين تسجّلين الدخول على هذا الجهاز بالحساب نفسه.',
);

const SENDING = { id: 'last-changes', text: 'نُرسل آخر التغييرات قبل تسجيل الخروج…', tone: 'waiting' } as const;
/** The toast is shown only if sending takes longer than this. */
const SHOWN_AFTER_MS = 300;

const TELLING_LIMIT_MS = 5000;

type Options = {
  /** For screens whose only way out is to sign out: the question comes only if something would be lost. */
  isOnlyWayOut?: boolean;
};

let isSending = false;

/** Signs out after a question. The device is wiped, unless the server may lack some of what is on it. */
export const useAskAndSignOut = ({ isOnlyWayOut = false }: Options = {}) => {
  const system = useSystem();
  const { sendPendingChanges, hasServerAll, findFilesOnlyHere, ensureDocuments } = system;
  const signOut = useSignOutAndPurge();
  const gender = useReaderGender();
  const { format } = useLocale().numberFormatter;

  const sendLastChanges = async (): Promise<Loss> => {
    isSending = true;
    const timer = setTimeout(() => showToast(SENDING), SHOWN_AFTER_MS);
    try {
      const changes = await sendPendingChanges();
      return { changes, hasServerRest: await hasServerAll(), ...(await findFilesOnlyHere()) };
    } finally {
      clearTimeout(timer);
      hideToast(SENDING.id);
      isSending = false;
    }
  };
  const askAboutLoss = (loss: Loss) => {
    const { changes, unsent, refused } = loss;
    const waiting = [changes > 0 && countChanges(changes, format), unsent > 0 && countFiles(unsent, format)]
      .filter(Boolean)
      .join(' و');
    const consequences = [
      waiting && `لم يصل إلى الخادم بعد: ${waiting} على هذا الجهاز. سيضيع ذلك نهائيًا إن خرجت الآن.`,
      refused.length > 0 &&
        `ما رفضه الخادم ولا يوجد إلا على هذا الجهاز: ${countFiles(refused.length, format)}. سيضيع ذلك نهائيًا إن خرجت قبل حفظه.`,
      countLoss(loss) === 0 && 'ستُمسح بيانات العيادة من هذا الجهاز، وتبقى محفوظة على الخادم.',
    ];
    return new Promise<'leave' | 'stay' | 'save'>((answer) => {
      const stay = () => answer('stay');
      const save: AlertButton = {
        text: saveRefusedLabel(refused.length),
        style: 'default',
        onPress: () => answer('save'),
      };
      showAlert(
        'تسجيل الخروج',
        [forReader(SURE, gender), ...consequences.filter(Boolean)].join('\n'),
        [
          { text: unsent > 0 ? 'انتظار اكتمال الرفع' : CANCEL, style: 'cancel', onPress: stay },
          ...(refused.length > 0 ? [save] : []),
          { text: 'مسح بيانات هذا الجهاز والخروج', style: 'destructive', onPress: () => answer('leave') },
        ],
        { onDismiss: stay },
      );
    });
  };

  const confirmKeeping = () =>
    confirmAsync({
      title: 'تسجيل الخروج',
      message: `${forReader(SURE, gender)}\n${forReader(KEPT, gender)}`,
      confirmLabel: 'تسجيل الخروج',
      isDestructive: true,
      deletesNothing: true,
    });

  /** Tells the server that unsent files are lost, for which colleagues would wait. It has a time limit. */
  const tellOfLostFiles = async () => {
    const tell = async () => {
      await (await ensureDocuments()).giveUpUploads();
      await sendPendingChanges();
    };
    await settleWithin(tell(), TELLING_LIMIT_MS, () => new Error('Nobody can be told')).catch(() => {});
  };

  return async () => {
    // Ignores another press before the question has appeared.
    if (isSending) return;
    if (!isOnlyWayOut && hasUnsavedInput() && !(await canLeaveForm({ isDirty: true }))) return tellWhereInputIs();
    let agreedLoss = isOnlyWayOut ? 0 : -1;
    let areFilesLost = false;
    // Counts again after each answer: another tab may have saved something meanwhile.
    for (let loss = await sendLastChanges(); ; loss = await sendLastChanges()) {
      if (!loss.hasServerRest) {
        if (isOnlyWayOut || (await confirmKeeping())) await signOut({ keepsData: true });
        return;
      }
      if (countLoss(loss) <= agreedLoss) break;
      const answer = await askAboutLoss(loss);
      if (answer !== 'leave') {
        // Paused uploads must go on, or the user would wait forever.
        if (loss.unsent > 0) await (await ensureDocuments()).resumeAll(TransferKind.Upload);
        if (answer === 'save') {
          const { saveRefusedOrTell } = await import('../files/saveRefusedOrTell');
          await saveRefusedOrTell(system.files, loss.refused);
        }
        return;
      }
      agreedLoss = countLoss(loss);
      areFilesLost = loss.unsent > 0;
    }
    if (areFilesLost) await tellOfLostFiles();
    await signOut();
  };
};
