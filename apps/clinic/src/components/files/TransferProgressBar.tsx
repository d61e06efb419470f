import { View } from 'react-native';
import { ProgressBar } from '../ProgressBar';

type Props = {
  active: boolean;
  /** From 0 to 1. */
  progress?: number | null;
  tone: 'download' | 'upload';
};

/** The progress of an upload or download, along the lower edge of the file's picture. */
export const TransferProgressBar = ({ active, progress, tone }: Props) =>
  active ? (
    <View pointerEvents="none" className="absolute inset-x-1.5 bottom-1.5">
      <ProgressBar
        value={progress ?? 0}
        tone={tone === 'download' ? 'positive' : 'primary'}
        label={tone === 'download' ? 'تقدّم التنزيل' : 'تقدّم الرفع'}
        className="h-1 bg-background-0"
      />
    </View>
  ) : null;
