import type { FabProps } from './Fab';
import { useFab } from './useFab';

const SECONDARY = { size: 'sm', variant: 'secondary' } as const;

type Props = {
  primary: FabProps;
  secondary1?: FabProps;
  secondary2?: FabProps;
};

/** Up to three floating buttons for the screen that draws it; they appear where the frame has room for them. */
export function MultipleFab({ primary, secondary1, secondary2 }: Props) {
  useFab('primary', primary);
  useFab('secondary1', secondary1 ? { ...SECONDARY, ...secondary1 } : null);
  useFab('secondary2', secondary2 ? { ...SECONDARY, ...secondary2 } : null);
  return null;
}

/** The one floating button that opens a layer; its `ref` gets the focus back. */
export function BottomSheetFab(registration: FabProps) {
  useFab('primary', registration);
  return null;
}
