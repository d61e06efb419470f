/*
 * Invites the user to contact support, in the grammatical form that suits the reader, and offers
 * the ways to do so as buttons. The support email is also shown as a note, so it can be read
 * without pressing anything.
 */
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { ScreenHeader } from '../../components/ScreenHeader';
import { SUPPORT_EMAIL } from '../../library/environment/buildSettings';
import { forReader, gendered } from '../../library/user/gendered';
import { useReaderGender } from '../../library/user/useReaderGender';
import { openSupport } from './openSupport';
import { supportWays } from './supportWays';

/**
 * The masculine form comes first, then the feminine.
 */
const INVITATION = gendered(
  'اكتب لنا ما تحتاج إليه أو ما لم يعمل كما توقعت.',
  'اكتبي لنا ما تحتاجين إليه أو ما لم يعمل كما توقعتِ.',
);

export function SupportScreen() {
  const gender = useReaderGender();
  // Only the first two ways become buttons, in the order of the list; a third would not appear
  // here.
  const [action, secondaryAction] = supportWays.map(({ label, address }) => ({
    label,
    onPress: () => openSupport(address),
  }));
  return (
    <View className="flex-1 bg-background-0">
      <ScreenHeader title="الحصول على المساعدة" />
      <View className="flex-1 justify-center px-6">
        <NonIdealState
          icon={stateIcon(LifeBuoy)}
          title="كيف يمكننا مساعدتك؟"
          subtitle={forReader(INVITATION, gender)}
          action={action}
          secondaryAction={secondaryAction}
          secondaryNote={SUPPORT_EMAIL}
        />
      </View>
    </View>
  );
}
