import { trpc } from '../api/trpc';
import type { LinkCredential } from './requesterAuth';

export type LinkRequestCode = {
  id: string;
  qrSecret: string;
  expiresAt: string;
  rotateEveryMs: number;
  rotationsLeft: number;
};

export type LinkRequestSnapshot = {
  id: string;
  version: number;
  state: string;
  matchCode?: string;
  credential?: LinkCredential;
  failureReason?: string;
};

export type LinkClaim = { id: string; claimSecret: string };

export type RequesterApi = {
  createRequest: (input: { claimHash: string }) => Promise<LinkRequestCode>;
  rotateRequestCode: (claim: LinkClaim) => Promise<LinkRequestCode>;
  scanInvite: (input: { id: string; qrSecret: string; claimHash: string }) => Promise<LinkRequestSnapshot>;
  poll: (input: LinkClaim & { sinceVersion: number }, signal: AbortSignal) => Promise<LinkRequestSnapshot>;
  armOtpCapture: (claim: LinkClaim) => Promise<{ phone: string }>;
  complete: (claim: LinkClaim) => Promise<unknown>;
  cancelRequest: (claim: LinkClaim) => Promise<unknown>;
};

export const trpcRequesterApi: RequesterApi = {
  createRequest: (input) => trpc.deviceLink.createRequest.mutate(input),
  rotateRequestCode: (claim) => trpc.deviceLink.rotateRequestCode.mutate(claim),
  scanInvite: (input) => trpc.deviceLink.scanInvite.mutate(input),
  poll: (input, signal) => trpc.deviceLink.poll.query(input, { signal }),
  armOtpCapture: (claim) => trpc.deviceLink.armOtpCapture.mutate(claim),
  complete: (claim) => trpc.deviceLink.complete.mutate(claim),
  cancelRequest: (claim) => trpc.deviceLink.cancelRequest.mutate(claim),
};
