import {filter, skip, type Subscription, throttleTime} from 'rxjs';

import {clearEphemeralModeState, setDisconnectedSince, setLastSeenTime, setOfflineSince} from '@/actions/local/system';
import {SECOND} from '@/constants/durations';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getServer} from '@/database/queries/servers';
import {getDisconnectedSince, getLastSeenTime, getOfflineSince} from '@/database/queries/system';
import {WebsocketManager} from '@/managers/websocket/manager';
import {appState} from '@/platform/app_state';
import {startTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {oneByOne} from '@/utils/in_order';
import {observeAnswers} from '@/utils/server_answers';

export type OfflinePolicy = {
  /** Disconnected for this long, a server counts as offline. */
  thresholdMs: number;
  /** Offline for this long, its data is erased. */
  purgeThresholdMs: number;
};

/**
 * Measures how long a server has been out of reach, and reports when that is too long. The times are stored in the
 * server's database, so they also count in the background and across restarts.
 */
export class OfflineClock {
  private timer?: Timer;
  private isStopped = false;
  private isCounting = false;
  private readonly inTurn = oneByOne();
  private readonly connectionChanges: Subscription;
  private readonly answers: Subscription;

  constructor(
    private readonly serverUrl: string,
    private policy: OfflinePolicy,
    private readonly onTimeUp: () => Promise<void>,
  ) {
    this.connectionChanges = WebsocketManager.observeWebsocketState(serverUrl)
      .pipe(
        skip(1),
        filter((state) => state !== 'connecting'),
      )
      .subscribe(() => this.evaluate());

    // Some proxies let no websocket through, and in the background there is none. The server may answer all the same.
    this.answers = observeAnswers(serverUrl)
      .pipe(
        filter(() => !WebsocketManager.isConnected(serverUrl)),
        throttleTime(SECOND, undefined, {leading: true, trailing: true}),
      )
      .subscribe(() => this.enqueue(() => this.startAnew()));

    // At the start of the app no socket is open yet, which must not count as a disconnection.
    this.enqueue(() => this.evaluateServer({mayBegin: false}));
  }

  /** Also call this when the app returns to the foreground, since timers may have stopped in the background. */
  evaluate(policy = this.policy): void {
    this.policy = policy;
    this.enqueue(() => this.evaluateServer({mayBegin: appState.current() === 'active'}));
  }

  /** Leaves the stored count as it is. */
  stop(): void {
    this.isStopped = true;
    this.timer?.cancel();
    this.connectionChanges.unsubscribe();
    this.answers.unsubscribe();
  }

  /**
   * Ends a count that is running. The next one begins only if the server stays silent: one that began now would go on
   * while the app is closed.
   */
  private async startAnew() {
    if (!this.isCounting) {
      return;
    }
    const since = Date.now();
    this.timer?.cancel();
    await forgetOfflineTime(this.serverUrl);
    this.after(this.policy.thresholdMs, () => this.evaluateServer({mayBegin: appState.current() === 'active', since}));
  }

  private async evaluateServer({mayBegin, since = Date.now()}: {mayBegin: boolean; since?: number}) {
    this.timer?.cancel();
    this.isCounting = false;
    if (WebsocketManager.isConnected(this.serverUrl)) {
      await forgetOfflineTime(this.serverUrl);
      return;
    }
    const stored = await getDisconnectedSince(this.database);
    if (stored === undefined && !mayBegin) {
      return;
    }
    this.isCounting = true;
    const disconnectedSince = stored ?? since;
    if (stored === undefined) {
      await setDisconnectedSince(this.serverUrl, disconnectedSince);
    }
    await this.evaluateThreshold(disconnectedSince + this.policy.thresholdMs);
  }

  private async evaluateThreshold(offlineAt: number) {
    // Uses the latest time ever seen, so that turning the clock back does not end the offline state.
    const now = Math.max(Date.now(), (await getLastSeenTime(this.database)) ?? 0);
    if (now < offlineAt) {
      await clearEphemeralModeState(this.serverUrl);
      this.after(offlineAt - now, () => this.evaluatePurge(offlineAt));
    } else {
      await this.evaluatePurge((await getOfflineSince(this.database)) ?? offlineAt);
    }
  }

  private async evaluatePurge(countedSince: number) {
    if ((await getServer(this.serverUrl))?.persistenceFlag === 'wiped') {
      return;
    }
    const now = Date.now();
    // Turning the clock back must not postpone the wipe.
    const setBackBy = Math.max(0, ((await getLastSeenTime(this.database)) ?? now) - now);
    const offlineSince = countedSince - setBackBy;
    await setOfflineSince(this.serverUrl, offlineSince);
    await setLastSeenTime(this.serverUrl, now);
    if (setBackBy > 0) {
      await setDisconnectedSince(this.serverUrl, offlineSince - this.policy.thresholdMs);
    }

    this.after(offlineSince + this.policy.purgeThresholdMs - now, this.onTimeUp);
  }

  /** Runs the task after that time, unless the server is back by then. */
  private after(ms: number, task: () => Promise<void>) {
    const run = () => this.enqueue(async () => (WebsocketManager.isConnected(this.serverUrl) ? undefined : task()));
    if (ms <= 0) {
      run();
    } else if (!this.isStopped) {
      this.timer = startTimer(ms, run);
    }
  }

  private enqueue(task: () => Promise<void>) {
    const turn = this.inTurn(async () => (this.isStopped ? undefined : task()));
    startDetached(turn, 'Measuring the time without a server');
  }

  private get database() {
    return getServerDatabaseAndOperator(this.serverUrl).database;
  }
}

/** Clears the times of an offline period, which would otherwise shorten the next one. */
export async function forgetOfflineTime(serverUrl: string): Promise<void> {
  await clearEphemeralModeState(serverUrl);
  await setDisconnectedSince(serverUrl, null);
}
