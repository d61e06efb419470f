import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';

type Props = { isExpired: boolean; isRegenerating: boolean; onRegenerate: () => void };

/** A code that still holds needs no other. */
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
