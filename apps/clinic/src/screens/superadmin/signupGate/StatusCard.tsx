/*
 * Shows the gate's current mode with its explanation, the recent attempt counts and the sizes of
 * the domain lists, all taken from one status object. The mode picks the badge's tone, icon and
 * label, as well as the description below it. Operators who may update also get a button that
 * opens the mode form. Whether that form is open is state of this card, and the form receives the
 * displayed mode as its current one.
 */
import type { GateMode, SignupGateStatus } from '@quorvelane/superadmin-db/signUpGate';
import Eye from 'lucide-react-native/icons/eye';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import ShieldOff from 'lucide-react-native/icons/shield-off';
import { useState } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Button, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { mergeClasses } from '#/utils/mergeClasses';
import { GateModeFormLayer } from './GateModeFormLayer';
import { GATE_MODE_ACTION, GATE_MODE_DESCRIPTIONS, GATE_MODE_LABELS } from './gateTexts';

/**
 * The Record type makes the compiler demand an icon for each mode, so a newly added mode can't be
 * left without one.
 */
const icons: Record<GateMode, IconComponent> = { enforce: ShieldCheck, shadow: Eye, off: ShieldOff };

type CountProps = { label: string; count: string; className?: string };

/**
 * The class goes to both the outer and the inner text, so that a colour covers the label and the
 * number alike. JSX drops the line break between them, which is why callers end their labels with
 * a space.
 */
const Count = ({ label, count, className }: CountProps) => (
  <Text className={mergeClasses('text-sm', className)}>
    {label}
    <Text className={mergeClasses('font-num-bold', className)}>{count}</Text>
  </Text>
);

/** The gate's mode, and how many sign-ups it has lately refused and allowed. */
export function StatusCard({ status, canUpdate }: { status: SignupGateStatus; canUpdate: boolean }) {
  // windowDays is spoken of only in front of the first count: with 7 days and 41 refusals it reads
  // «آخر 7 أيام — مرفوض: 41».
  const { mode, windowDays, attempts, vendoredDomainCount, overrideCount, allowlistedDomainCount } = status;
  const { formatNumber, sayNumber } = useNumberFormat();
  // Pressing the button changes only this flag. The form layer stays mounted for as long as
  // canUpdate holds, which lets it keep a half-typed reason between openings. Rendering it only
  // while open would lose that text.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View className="gap-1.5 px-4 pb-4">
      <View className="min-h-9 flex-row items-center gap-2">
        <Text className="shrink font-semibold text-sm">وضع البوّابة</Text>
        <Badge tone={GATE_MODE_ACTION[mode]} icon={icons[mode]} testID={`gate-mode-badge-${mode}`}>
          {GATE_MODE_LABELS[mode]}
        </Badge>
        {canUpdate && (
          <Button
            variant="outline"
            size="sm"
            className="ms-auto"
            onPress={() => setIsOpen(true)}
            testID="change-gate-mode"
          >
            <ButtonText>تغيير الوضع</ButtonText>
          </Button>
        )}
      </View>
      <Text testID="gate-mode-description" className="text-sm text-typography-600">
        {GATE_MODE_DESCRIPTIONS[mode]}
      </Text>
      <View testID="gate-attempt-counts" className="flex-row flex-wrap gap-x-6 gap-y-1 pt-1">
        <Count label={`آخر ${formatNumber(windowDays)} أيام — مرفوض: `} count={sayNumber(attempts.blocked)} />
        <Count label="كان سيُرفض: " count={sayNumber(attempts.wouldBlock)} className="text-warning-800" />
        <Count label="مسموح: " count={sayNumber(attempts.allowed)} />
      </View>
      <Text testID="gate-list-sizes" className="text-typography-500 text-xs">
        {`القائمة المدمجة: ${sayNumber(vendoredDomainCount)} نطاقًا · القائمة التشغيلية: ${sayNumber(overrideCount)} · مزوّدون مستثنون: ${sayNumber(allowlistedDomainCount)}`}
      </Text>
      {canUpdate && <GateModeFormLayer currentMode={mode} isOpen={isOpen} onClose={() => setIsOpen(false)} />}
    </View>
  );
}
