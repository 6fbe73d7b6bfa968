import {SECOND} from '@/constants/durations';
import {logDebug, logError} from '@/utils/log';

import type {RTCPeer} from './peer';
import {type CandidatePairStats, parseICEStats} from './statistics';

const INTERVAL = 2 * SECOND;
const DURATION = 30 * SECOND;

/** Reports each candidate pair that succeeds while the call is young. Returns a function that ends this early. */
export function reportCandidatePairs(peer: RTCPeer, onSuccess: (pair: CandidatePairStats) => void): () => void {
  const states = new Map<string, string>();

  async function look() {
    for (const pair of parseICEStats(await peer.getStats())) {
      if (states.get(pair.id) === pair.state) {
        continue;
      }
      states.set(pair.id, pair.state);
      logDebug('calls: ice candidate pair stats', pair.state, pair.local?.candidateType, pair.remote?.candidateType);
      if (pair.state === 'succeeded') {
        onSuccess(pair);
      }
    }
  }

  const timer = setInterval(() => {
    look().catch((error: unknown) => logError('failed to parse ICE stats', error));
  }, INTERVAL);
  const end = setTimeout(() => clearInterval(timer), DURATION);
  return () => {
    clearInterval(timer);
    clearTimeout(end);
  };
}
