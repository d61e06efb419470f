import { FailedTransfersLayer } from '#/components/files/FailedTransfersLayer';
import { useTransferSummary } from '#/library/files/summary/useTransferSummary';

type Props = { isOpen: boolean; onClose: () => void };

/** Opens with its rows, and follows what becomes of them. */
export default function FailedTransfers({ isOpen, onClose }: Props) {
  const { ready, ...summary } = useTransferSummary(isOpen);
  return <FailedTransfersLayer isOpen={isOpen && ready} onClose={onClose} {...summary} />;
}
