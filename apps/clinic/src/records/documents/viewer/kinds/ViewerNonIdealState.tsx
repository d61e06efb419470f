/*
 * Explains why a picture isn't shown, with an icon and a text picked by `kind`, and offers another
 * try if the caller passes `onRetry`.
 */
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import ImageOff from 'lucide-react-native/icons/image-off';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

/**
 * The first three keys are the values of `SourceFailure` in useImageSource, so a failure there can
 * serve as the `kind` here; rename them together. `damaged` isn't among those failures.
 */
const STATES = {
  'offline-uncached': {
    icon: WifiOff,
    title: 'غير متاح دون إنترنت',
    body: 'لم يُنزَّل هذا الملف إلى هذا الجهاز، لذا لا يمكن عرضه بدون اتصال بالإنترنت.',
  },
  network: {
    icon: ImageOff,
    title: 'تعذّر تحميل الملف',
    body: 'حدث خطأ في الشبكة، ولم يُنزَّل هذا الملف مسبقًا إلى هذا الجهاز.',
  },
  elsewhere: {
    icon: CloudUpload,
    title: 'لم يصل هذا الملف بعد',
    body: 'ما زال على الجهاز الذي أضافه، ويظهر هنا حالما يُرفع.',
  },
  damaged: {
    icon: ImageOff,
    title: 'تعذّر عرض الصورة',
    body: 'قد يكون هذا الملف فارغًا أو تالفًا، أو ليس صورة.',
  },
};

/**
 * The kinds come from the table, so a new entry there is at once a valid `kind`.
 */
type Props = { kind: keyof typeof STATES; onRetry?: () => void };

/** Stands in place of a picture that can't be shown. */
export function ViewerNonIdealState({ kind, onRetry }: Props) {
  const { icon, title, body } = STATES[kind];
  // Without `onRetry`, `action` is undefined.
  return (
    <NonIdealState
      testID={`viewer-nonideal-${kind}`}
      variant="compact"
      icon={stateIcon(icon)}
      title={title}
      subtitle={body}
      action={
        onRetry && {
          label: 'إعادة المحاولة',
          icon: RotateCw,
          variant: 'outline',
          action: 'secondary',
          onPress: onRetry,
        }
      }
      className="max-w-80 px-4"
    />
  );
}
