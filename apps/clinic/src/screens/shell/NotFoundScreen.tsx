/*
 * Tells the visitor that the page doesn't exist and offers a way home. The button replaces the
 * current entry in the history, so going back doesn't return to the missing page.
 */
import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { NonIdealState } from '#/components/NonIdealState';
import { useDocumentTitle } from '#/device/documentTitle';
import { ToothMissing } from '#/records/teeth/ToothMissing';

/**
 * Shared by the document's title and the heading, so the two stay the same.
 */
const TITLE = 'لم نعثر على هذه الصفحة';

export function NotFoundScreen() {
  const router = useRouter();
  useDocumentTitle(TITLE);
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        isPage
        testID="not-found"
        icon={({ size, className }) => <ToothMissing width={size} height={size} className={className} />}
        title={TITLE}
        subtitle="الصفحة التي تبحث عنها غير موجودة"
        action={{ label: 'العودة إلى الشاشة الرئيسية', onPress: () => router.replace('/') }}
      />
    </View>
  );
}
