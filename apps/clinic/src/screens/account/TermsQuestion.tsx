/*
 * Shows a banner that opens the terms in a layer, and handles both answers. Accepting stores the
 * time of consent in the user's metadata through Supabase; `TermsOfServiceBanner` looks for that
 * same field in the session and stops rendering this component once it is there. Refusing stores
 * nothing: it closes the layer and offers the way to the deletion of the account, and the banner
 * stays.
 */
import { useRouter } from 'expo-router';
import FileText from 'lucide-react-native/icons/file-text';
import KeyRound from 'lucide-react-native/icons/key-round';
import Lock from 'lucide-react-native/icons/lock';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import Trash from 'lucide-react-native/icons/trash-2';
import { useState } from 'react';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { ExternalLink } from '#/components/links/ExternalLink';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { useLegalUrls } from '#/library/links/useLegalUrls';
import { supabase$ } from '#/library/session/supabase';

/**
 * The text of each point is its React key, so no two may be the same.
 */
const POINTS = [
  { icon: ShieldCheck, text: 'خصوصيتك محمية: بيانات المرضى مشفّرة أثناء النقل ولا تُشارك لأغراض تسويقية.' },
  { icon: Lock, text: 'أنت تملك بياناتك: يمكنك تصديرها أو حذف حسابك في أي وقت.' },
  { icon: FileText, text: 'الخدمة كما هي: التطبيق أداة لإدارة العيادة ولا يُغني عن الحكم السريري للطبيب.' },
  { icon: KeyRound, text: 'الوصول مقتصر على من تمنحه الصلاحية داخل عيادتك.' },
  { icon: Trash, text: 'عند حذف الحساب تُحذف البيانات خلال فترة محدودة وفق سياسة الخصوصية.' },
];

/** The terms of service, and the answer to them. */
export default function TermsQuestion() {
  const router = useRouter();
  const confirmDestructive = useConfirmDestructiveAction();
  const { termsUrl } = useLegalUrls();
  const [isOpen, setIsOpen] = useState(false);
  // Kept apart from `isOpen`, because the layer stays open while the answer is being saved.
  const [isSaving, setIsSaving] = useState(false);

  // Nothing closes the layer on success: it disappears with the whole banner once the session
  // carries the consent. After a failure it stays open, so the user can press the button again.
  const accept = async () => {
    setIsSaving(true);
    // The key must match the one that `TermsOfServiceBanner` checks, or the question would keep
    // coming back.
    const data = { terms_accepted_at: new Date().toISOString() };
    // Supabase returns a failed request as `error` instead of throwing it, hence the check below.
    // `peek` reads the client without subscribing to it.
    const { error } = await supabase$.peek().auth.updateUser({ data });
    // Reset before the error is looked at, so the button is usable again in both cases.
    setIsSaving(false);
    if (error) {
      showToast({
        id: 'terms',
        text: 'تعذّر حفظ موافقتك. يرجى التحقّق من الاتصال بالإنترنت ثم إعادة المحاولة.',
        tone: 'error',
      });
    }
  };
  const refuse = () => {
    // The layer is closed first, so that the confirmation isn't asked on top of it.
    setIsOpen(false);
    confirmDestructive({
      title: 'رفض الشروط',
      message: 'لا يمكن استخدام التطبيق دون قبول الشروط. يمكنك طلب حذف حسابك من صفحة حذف الحساب.',
      deletesNothing: true,
      destructiveActionLabel: 'الانتقال إلى حذف الحساب',
      // `withAnchor` places the initial route of the settings below the deletion page, so going
      // back has somewhere to lead within the settings.
      onDestructiveActionPress: () => router.push('/settings/delete-account', { withAnchor: true }),
    });
  };

  return (
    <View
      role="status"
      testID="terms-banner"
      className="flex-row items-center gap-3 border-info-200 border-b bg-info-100 px-4 py-2"
    >
      <Text className="flex-1 text-info-900 text-sm">يلزم قبول شروط الخدمة لمتابعة استخدام التطبيق.</Text>
      <ResponsiveLayer
        title="شروط الخدمة"
        isOpen={isOpen}
        onOpen={() => setIsOpen(true)}
        onClose={() => setIsOpen(false)}
        trigger={(props) => (
          <Button size="sm" variant="outline" testID="terms-open" {...props}>
            <ButtonText>الاطلاع على الشروط</ButtonText>
          </Button>
        )}
        footer={
          <View className="w-full flex-row gap-2">
            <Button className="flex-1" isLoading={isSaving} testID="terms-accept" onPress={accept}>
              <ButtonText>أوافق</ButtonText>
            </Button>
            <Button className="flex-1" variant="outline" action="secondary" testID="terms-refuse" onPress={refuse}>
              <ButtonText>لا أوافق</ButtonText>
            </Button>
          </View>
        }
      >
        <View className="gap-4 py-2">
          {POINTS.map(({ icon, text }) => (
            <View key={text} className="flex-row items-start gap-3">
              <Icon as={icon} className="size-5 text-primary-600" />
              <Text className="flex-1">{text}</Text>
            </View>
          ))}
          <ExternalLink href={termsUrl} className="h-11 justify-center self-start">
            <Text className="text-primary-700 underline">قراءة الشروط كاملة</Text>
          </ExternalLink>
        </View>
      </ResponsiveLayer>
    </View>
  );
}
