import type { menuParts } from '#/components/layers/MenuParts';
import { BalanceMenu } from '#/screens/transactions/accounts/balance/BalanceMenu';
import { UNREALIZED_TOGGLE_LABEL } from '../memberTexts';

type Choice = { isIncluded: boolean; onToggle: () => void };

/** The menu item that bases a member's share on the whole price, also on what the patient has not paid yet. */
export const drawUnrealizedItem =
  ({ isIncluded, onToggle }: Choice) =>
  ({ Item, Label }: typeof menuParts) => (
    <Item key="include-unrealized" textValue={UNREALIZED_TOGGLE_LABEL} isChecked={isIncluded} onPress={onToggle}>
      <Label>{UNREALIZED_TOGGLE_LABEL}</Label>
    </Item>
  );

export const UnrealizedMenu = ({ testID, ...choice }: Choice & { testID: string }) => (
  <BalanceMenu testID={testID}>{drawUnrealizedItem(choice)}</BalanceMenu>
);
