import { router } from 'expo-router';
import Building2 from 'lucide-react-native/icons/building-2';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';
import { forReader, gendered } from '../../../library/user/gendered';
import { useReaderGender } from '../../../library/user/useReaderGender';
import { INVITED_START_LABEL } from '../../../records/team/invitedStartLabel';

const FIRST_STEP = gendered(
  'لا ينتمي حسابك إلى عيادة بعد. إن دُعيت إلى عيادة أو أُعطيت رمز دعوة، فانضم إليها الآن.',
  'لا ينتمي حسابك إلى عيادة بعد. إن دُعيتِ إلى عيادة أو أُعطيتِ رمز دعوة، فانضمي إليها الآن.',
);

/** Whoever came by an invitation's link still has that page beneath this one. */
const showInvites = () => router.dismissTo('/invite');

/** For people who are signed in and work in no clinic. */
export function NoClinicState() {
  const gender = useReaderGender();
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        testID="no-clinic"
        icon={stateIcon(Building2)}
        title="لا توجد عيادة"
        subtitle={forReader(FIRST_STEP, gender)}
        action={{ label: INVITED_START_LABEL, testID: 'no-clinic-join', onPress: showInvites }}
      />
    </View>
  );
}
