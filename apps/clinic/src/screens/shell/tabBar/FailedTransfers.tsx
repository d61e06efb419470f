import { FailedTransfersLayer } from '#/components/files/FailedTransfersLayer';
import { useTransferSummary } from '#/library/files/summary/useTransferSummary';

type Props = { isOpen: boolean; onClose: () => void };

/** Connects the layer of failed transfers with live data. It opens once the rows have loaded. */
export default function FailedTransfers({ isOpen, onClose }: Props) {
  const { ready, ...summary } = useTransferSummary(isOpen);
  return <FailedTransfersLayer isOpen={isOpen && ready} onClose={onClose} {...summary} />;
}
