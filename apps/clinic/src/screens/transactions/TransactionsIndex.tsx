import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { AllTransactions } from './all/AllTransactions';

/** The tab's first page: all transactions, where there is room for them beside the wallets. */
export function TransactionsIndex() {
  const hasRoom = useTwoPanelLayoutSlots().length > 1;
  // Beneath a page that a link opened, the ledger is not rendered until somebody goes back to it.
  const isFocused = useIsFocused();
  const [wasSeen, setWasSeen] = useState(isFocused);
  if (isFocused && !wasSeen) setWasSeen(true);
  return hasRoom && wasSeen && <AllTransactions />;
}
