import { Text } from '#/components/Text';
import { getAuthErrorMessage, isFinalRefusal } from '#/library/session/getAuthErrorMessage';

/** Says why the link or the page of Google or Apple with which the application was opened signed nobody in. */
export default function LaunchFailure({ failure }: { failure: unknown }) {
  return (
    <Text role="alert" className="bg-warning-100 px-4 py-3 text-sm text-warning-900">
      {isFinalRefusal(failure) ? getAuthErrorMessage(failure) : 'لم يكتمل تسجيل الدخول. يرجى إعادة المحاولة.'}
    </Text>
  );
}
