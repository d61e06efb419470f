import { View } from 'react-native';
import { Text } from '../../../components/Text';
import type { ReaderGender } from '../../../library/user/gendered';
import type { ResourcesDrafts } from './resourcesDraft';

type Props = {
  organizationId: string;
  showChairs: boolean;
  showExpenseCategories: boolean;
  /** Made once by the flow: `useState(() => new Map())`. */
  drafts: ResourcesDrafts;
  handleRef: { current: { submit: () => unknown } | null };
  onSaved: () => void;
  formatNumber: (value: number) => string;
  gender: ReaderGender;
};

export function ResourcesStep({ handleRef, onSaved }: Props) {
  handleRef.current = { submit: onSaved };
  return (
    <View>
      <Text className="font-semibold text-xl">تجهيزات العيادة</Text>
    </View>
  );
}
