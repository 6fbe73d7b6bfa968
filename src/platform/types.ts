/**
 * Handles with which a caller ends a subscription or a timer.
 */
export type Subscription = {remove(): void};

export type Timer = {cancel(): void};
