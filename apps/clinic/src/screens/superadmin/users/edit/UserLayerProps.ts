/** What every layer about one account is told. */
export type UserLayerProps = { userId: string; userLabel?: string; isOpen: boolean; onClose: () => void };
