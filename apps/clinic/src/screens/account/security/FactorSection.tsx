/*
 * Lists the account's authenticator and phone factors with a status badge, and lets the user
 * remove one, finish an unverified one or open the dialog that adds another. A removal passes
 * through a confirmation, for a verified factor also a step-up, and then the server call and a
 * reload. The list comes from the props and is never edited here, so a change shows only after
 * `reload` has brought new data. Being offline takes away removing and resuming, while the buttons
 * for adding stay.
 */
import { useValue } from '@legendapp/state/react';
import type { Factor } from '@supabase/auth-js';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import CircleX from 'lucide-react-native/icons/circle-x';
import Clock from 'lucide-react-native/icons/clock';
import Hourglass from 'lucide-react-native/icons/hourglass';
import QrCode from 'lucide-react-native/icons/qr-code';
import Smartphone from 'lucide-react-native/icons/smartphone';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { useAlert } from '#/components/alert/useConfirm';
import { Badge } from '#/components/Badge';
import { IconButton } from '#/components/IconButton';
import { IconTile } from '#/components/IconTile';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SectionHeader } from '#/components/SectionHeader';
import { Text } from '#/components/Text';
import { confirmAsync } from '#/library/confirmAsync';
import { explainAuthError } from '#/library/session/explainAuthError';
import { isTrulyOffline$ } from '#/library/session/offline';
import { requestStepUp } from '#/library/session/stepUp';
import { supabase$ } from '#/library/session/supabase';
import { type SecondFactor, usePhoneEnding } from '#/library/session/usePhoneEnding';
import { useTracking } from '#/library/tracking/useTracking';
import type { SecurityDialogName } from './SecurityDialog';
import { RowButton } from './SignInSection';
import { isExpired } from './securityData';

type Props = { factors: SecondFactor[]; reload: () => void; onOpen: (dialog: SecurityDialogName) => void };

const LAST_FACTOR =
  'هذه آخر طريقة مصادقة ثنائية لديك. بإلغائها سيفقد حسابك طبقة الحماية الإضافية بالكامل ويصبح أكثر عرضة للاختراق.';
const ONE_OF_SEVERAL = 'تأكد من أنه لا يزال بإمكانك الوصول إلى طرق التحقق بخطوتين الأخرى حتى لا يتم قفل حسابك.';

const NEVER_ACTIVE = 'لم يكتمل تفعيل هذه الطريقة، فلا تتغيّر حماية حسابك بإزالتها.';

const useRemoveFactor = ({ factors, reload }: Pick<Props, 'factors' | 'reload'>) => {
  const alert = useAlert();
  const { trackEvent } = useTracking();
  /** Removing an active factor requires a second factor. An unverified one doesn't protect the account yet. */
  const isConfirmed = async ({ status }: Factor) => {
    // This branch returns before the step-up below, so a plain yes is enough to drop a factor that
    // was never activated.
    if (status === 'unverified') {
      return confirmAsync({
        title: 'إزالة طريقة غير مفعّلة',
        message: NEVER_ACTIVE,
        confirmLabel: 'إزالة',
        isDestructive: true,
      });
    }
    // Only verified factors count as protection. With one verified and one unverified factor the
    // length is 1, so the text warns of losing the last one; with two verified factors it is 2,
    // and the milder text appears.
    const active = factors.filter((factor) => factor.status === 'verified');
    const isAgreed = await confirmAsync({
      title: 'إلغاء التحقق بخطوتين',
      message: active.length <= 1 ? LAST_FACTOR : ONE_OF_SEVERAL,
      confirmLabel: 'نعم، إلغاء التفعيل',
      isDestructive: true,
      deletesNothing: true,
    });
    // The step-up starts only after the user has agreed. If either answer is falsy, the caller
    // stops before it touches the server.
    return isAgreed && requestStepUp({ reason: 'لتأكيد إلغاء التحقق بخطوتين' });
  };
  return async (factor: Factor) => {
    if (!(await isConfirmed(factor))) return;
    // `peek()` reads the client without subscribing to it, which suits code that runs from a press
    // and not during rendering.
    const { error } = await supabase$.peek().auth.mfa.unenroll({ factorId: factor.id });
    // Also after a failure: the factor may have been removed elsewhere, or by a call whose answer was lost.
    reload();
    // The list has been asked to reload by now, so the alert only explains the failure, and the
    // event below is tracked for successful removals alone.
    if (error) {
      alert('خطأ', explainAuthError(error), [{ text: 'حسنًا' }]);
      return;
    }
    trackEvent('security:mfa_unenrolled');
  };
};

/** The account's second factors. */
export function FactorSection({ factors, reload, onOpen }: Props) {
  // The hook gets the unfiltered `factors`, not `shown`. A verified factor of a type that isn't
  // listed here therefore still counts when the confirmation decides whether this is the last one.
  const remove = useRemoveFactor({ factors, reload });
  const isOffline = useValue(isTrulyOffline$);
  const nameEnding = usePhoneEnding();
  const shown = factors.filter(({ factor_type }) => factor_type === 'totp' || factor_type === 'phone');
  return (
    <>
      <SectionHeader title="التحقق بخطوتين" />
      {shown.length === 0 && (
        <Text className="px-4 pb-2 text-sm text-typography-600">
          مع طريقة تحقق ثانية لا تكفي كلمة المرور وحدها لدخول حسابك.
        </Text>
      )}
      {shown.map((factor) => {
        const isTotp = factor.factor_type === 'totp';
        // Only an unverified, unexpired factor can be pressed, and only while online. An expired
        // one stays in the list without a press action and can just be removed.
        const canResume = !isOffline && factor.status === 'unverified' && !isExpired(factor);
        return (
          <ListDetailItem
            key={factor.id}
            testID={`factor-${factor.factor_type}`}
            media={<IconTile icon={!isTotp ? Smartphone : factor.status === 'verified' ? QrCode : Hourglass} />}
            main={isTotp ? 'تطبيق المصادقة' : 'رسالة واتساب'}
            sub={[factor.friendly_name || (isTotp && 'Authenticator App'), nameEnding(factor.phone_ending)]
              .filter(Boolean)
              .join(' · ')}
            side={<FactorBadge factor={factor} />}
            onPress={canResume ? () => onOpen({ resume: factor }) : undefined}
            actions={
              isOffline ? undefined : (
                <IconButton icon={Trash} label="إلغاء هذه الطريقة" look="row" onPress={() => remove(factor)} />
              )
            }
          />
        );
      })}
      <View className="flex-row flex-wrap gap-2 px-4 py-2">
        <RowButton label="إضافة تطبيق مصادقة" testID="add-totp" onPress={() => onOpen('totp')} />
        <RowButton label="إضافة رسالة واتساب" testID="add-phone-mfa" onPress={() => onOpen('phoneFactor')} />
      </View>
    </>
  );
}

/**
 * The order of the checks matters: a verified factor returns first, so expiry is considered only
 * for one that was never activated. What is left is still waiting for its first code.
 */
function FactorBadge({ factor }: { factor: Factor }) {
  if (factor.status === 'verified') {
    return (
      <Badge tone="success" icon={CircleCheck}>
        مفعّل
      </Badge>
    );
  }
  if (isExpired(factor)) {
    // The two texts say the same and differ in grammatical gender, to agree with the name of the
    // method.
    return (
      <Badge tone="error" icon={CircleX}>
        {factor.factor_type === 'totp' ? 'منتهية الصلاحية' : 'منتهي الصلاحية'}
      </Badge>
    );
  }
  return (
    <Badge tone="warning" icon={Clock}>
      بانتظار التفعيل
    </Badge>
  );
}
