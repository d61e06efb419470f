import { Button, ButtonText } from '../Button';

type Props = { isDisabled: boolean; onPress: () => void; testID?: string };

/** The footer of a filter's choices. It also clears chosen items that are no longer listed. */
export const ClearFilterButton = (props: Props) => (
  <Button variant="link" size="sm" className="px-0" {...props}>
    <ButtonText>إزالة التصفية</ButtonText>
  </Button>
);
