/*
 * Draws the button that asks the caller for a new code, for users who may add team members.
 */
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';

/**
 * `isExpired` makes the button both solid and pressable, while `isRegenerating` changes only the
 * loading state and the label; the caller runs the request.
 */
type Props = { isExpired: boolean; isRegenerating: boolean; onRegenerate: () => void };

/** Creates a new code; disabled while the current one is valid. */
export const NewCodeButton = ({ isExpired, isRegenerating, onRegenerate }: Props) => (
  <ProtectedButton
    ability={{ on: 'team_members', action: 'add' }}
    size="sm"
    variant={isExpired ? 'solid' : 'outline'}
    isDisabled={!isExpired}
    isLoading={isRegenerating}
    onPress={onRegenerate}
    testID="invite-new-code"
  >
    <ButtonIcon as={RefreshCw} />
    <ButtonText>{isRegenerating ? 'جارٍ الإنشاء...' : 'رمز جديد'}</ButtonText>
  </ProtectedButton>
);
