import { createContext, useContext } from 'react';
import type { MemberPageState, MemberTab } from './memberPage';

export type TreatmentToPay = { id: string; currency: string };

type MemberPage = {
  /** The membership, not the person: a member of two clinics has two accounts. */
  memberId: string;
  memberName: string;
  isViewingSelf: boolean;
  state: MemberPageState;
  /** Changes the given filters in the address, and keeps the others. */
  setState: (patch: Partial<MemberPageState>) => void;
  toggleUnrealized: () => void;
  /** The services among the member's treatments. */
  allowedTypeIds: readonly string[];
  /** Whether all that a balance adds up is on this device. */
  canSeeOverview: boolean;
  /** Which tabs have no rows, even without filters. */
  completelyEmptyTabs: Readonly<Record<MemberTab, boolean>>;
  canPayMember: boolean;
  /** Opens the payout form. A given `treatment` is paid first. */
  openPayout: (treatment?: TreatmentToPay) => void;
};

const MemberPageContext = createContext<MemberPage | null>(null);
export const MemberPageProvider = MemberPageContext.Provider;

/** What the parts of a member's account share. */
export const useMemberPage = (): MemberPage => {
  const page = useContext(MemberPageContext);
  if (!page) throw new Error('useMemberPage must be used inside MemberPageProvider');
  return page;
};
