/** What every layer about one account is told. */
export type UserLayerProps = { userId: string; isOpen: boolean; onClose: () => void };
