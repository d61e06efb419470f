import { ScrollView } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { refusalCode } from '#/library/api/refusalCode';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { NoUser } from './NoUser';
import { UserClinics } from './UserClinics';
import { UserFacts } from './UserFacts';
import { useUserDetail } from './userData';

/** The page of an account, below its title. */
export function UserDetailContent({ userId }: { userId: string }) {
  const query = useUserDetail(userId);
  const code = refusalCode(query.error);
  // BAD_REQUEST is the answer to an incomplete id, as in an address that was cut off.
  if (code === 'NOT_FOUND' || code === 'BAD_REQUEST') return <NoUser />;
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر عرض المستخدم" />;
  if (!query.data) return <LoadingState />;
  return (
    <ScrollView contentContainerClassName="pb-10">
      <UserFacts user={query.data} />
      <UserClinics userId={userId} />
    </ScrollView>
  );
}
