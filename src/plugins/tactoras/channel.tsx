import type {HeaderRightButton} from '@/components/header/header';

/** The button of a team channel's header that leads to its runs, which it fetches at the first showing. */
// Not built yet.
export function useTactoraRunsButton(_channelId: string): HeaderRightButton | undefined {
  return undefined;
}

/** Ended ones count too. */
// Not built yet.
export function useHasTactoraRuns(_channelId: string): boolean {
  return false;
}

// Not built yet.
export function TactoraRunsOption(_props: {channelId: string; location: 'quick_actions' | 'channel_actions'}) {
  return null;
}
