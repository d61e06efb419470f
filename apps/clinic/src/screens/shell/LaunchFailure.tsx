import { Text } from '#/components/Text';
import {
  getAuthErrorMessage,
  isAddressRefusedError,
  isUnlinkedError,
  isUserBannedError,
} from '#/library/session/getAuthErrorMessage';

/** Suggests trying again, unless that would be refused just the same. */
const explain = (failure: unknown) =>
  [isAddressRefusedError, isUserBannedError, isUnlinkedError].some((isRefusal) => isRefusal(failure))
    ? getAuthErrorMessage(failure)
    : 'لم يكتمل تسجيل الدخول. يرجى إعادة المحاولة.';

/** Says why the link or the page of Google or Apple with which the application was opened signed nobody in. */
export default function LaunchFailure({ failure }: { failure: unknown }) {
  return (
    <Text role="alert" className="bg-warning-100 px-4 py-3 text-sm text-warning-900">
      {explain(failure)}
    </Text>
  );
}
