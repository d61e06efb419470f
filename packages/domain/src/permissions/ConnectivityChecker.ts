export type SyncScope = { kind: 'priority'; priority: number } | { kind: 'bucket' | 'stream'; name: string };

/** The device must be online, or must have completed the first sync of a part of the data. */
export type ConnectivityRequirement = { requires: 'online' } | { requires: 'sync'; scope: SyncScope };
export type ConnectivityInput =
  ConnectivityRequirement | { kind: 'connectivity_all_of'; inputs: readonly ConnectivityRequirement[] };

export type ConnectivityReason =
  { type: 'connectivity'; code: 'offline' } | { type: 'connectivity'; code: 'sync_in_progress'; scope: SyncScope };

/** A boolean that changes. `subscribe` returns a function that ends the subscription. */
export type Subscribable = { get: () => boolean; subscribe: (listener: () => void) => () => void };

type Inputs = { isOffline: Subscribable; syncCompleteFor: (scope: SyncScope) => Subscribable };

const requirementsOf = (input: ConnectivityInput) => ('kind' in input ? input.inputs : [input]);

/** Checks requirements against the present state of network and sync. */
export class ConnectivityChecker {
  readonly #inputs: Inputs;

  constructor(inputs: Inputs) {
    this.#inputs = inputs;
  }

  reasons(requirement: ConnectivityRequirement): ConnectivityReason[] {
    const state = this.#sourceOf(requirement).get();
    if (requirement.requires === 'online') return state ? [{ type: 'connectivity', code: 'offline' }] : [];
    return state ? [] : [{ type: 'connectivity', code: 'sync_in_progress', scope: requirement.scope }];
  }

  can(input: ConnectivityInput): boolean {
    return requirementsOf(input).every((requirement) => this.reasons(requirement).length === 0);
  }

  /** The states on which the answer of `can` depends. */
  collectSubscribables(input: ConnectivityInput): Subscribable[] {
    return requirementsOf(input).map((requirement) => this.#sourceOf(requirement));
  }

  /** For the requirement to be online, whether the device is offline; for one of a sync, whether that is complete. */
  #sourceOf(requirement: ConnectivityRequirement): Subscribable {
    return requirement.requires === 'online' ? this.#inputs.isOffline : this.#inputs.syncCompleteFor(requirement.scope);
  }
}
