import { Button, ButtonText } from '../Button';

type Props = { isDisabled: boolean; onPress: () => void; testID?: string };

/** At the foot of a choice that filters: also takes away what is chosen and not listed any more. */
export const ClearFilterButton = (props: Props) => (
  <Button variant="link" size="sm" className="px-0" {...props}>
    <ButtonText>إزالة التصفية</ButtonText>
  </Button>
);
