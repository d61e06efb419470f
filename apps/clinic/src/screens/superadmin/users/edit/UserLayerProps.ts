/** The props of every layer about one account. */
export type UserLayerProps = { userId: string; userLabel?: string; isOpen: boolean; onClose: () => void };
