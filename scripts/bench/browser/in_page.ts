// These functions are sent to the page as text: they can use nothing of this module, not even each other.

/** The page sets this performance mark when the thing that is timed is over. */
export const END_MARK = 'bench.end';

type Sight = {selector: string; mark: string};

/** The time from the page's opening, or from its last click, to the end of the frame that first shows the element. */
export function timeUntilShown({selector, mark}: Sight): Promise<number> {
  let start = 0;
  addEventListener('click', (event) => (start = event.timeStamp), {capture: true, once: true});
  // A message arrives right after the frame. A timer would wait for whatever else the page does.
  const {port1: end, port2: frame} = new MessageChannel();
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error(`${selector} was not shown`)), 90_000);
    end.onmessage = () => resolve(performance.mark(mark).startTime - start);
    const look = () =>
      document.querySelector(selector)?.checkVisibility() ? frame.postMessage(undefined) : requestAnimationFrame(look);
    look();
  });
}

/** The longest frame until some time after the element is shown, since colours and formulas are drawn later. */
export async function longestFrameAround({selector, mark, lingerMs}: Sight & {lingerMs: number}): Promise<number> {
  let longest = 0;
  let before = performance.now();
  let end = before + 30_000;
  while (before < end) {
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    longest = Math.max(longest, now - before);
    before = now;
    end = document.querySelector(selector) ? Math.min(end, now + lingerMs) : end;
  }
  if (!document.querySelector(selector)) {
    throw new Error(`${selector} was not shown`);
  }
  performance.mark(mark);
  return longest;
}

type Scroll = {list: string; step: number; until: string; mark: string};

/** Moves the list by `step` points a frame until it has drawn the element, and gives the longest frame. */
export async function longestFrameOfScroll({list, step, until, mark}: Scroll): Promise<number> {
  const scroller = document.querySelector(list);
  let longest = 0;
  let before = performance.now();
  const giveUpAt = before + 240_000;
  while (!document.querySelector(until)) {
    scroller?.scrollBy({top: step, behavior: 'instant'});
    if (before > giveUpAt) {
      throw new Error(`The list has not come to ${until}`);
    }
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    longest = Math.max(longest, now - before);
    before = now;
  }
  performance.mark(mark);
  return longest;
}

/** The time from the next click to the first sound that the page gets over a connection which it opens then. */
export function timeUntilHeard({mark}: {mark: string}): Promise<number> {
  let start = 0;
  addEventListener('click', (event) => (start = event.timeStamp), {capture: true, once: true});
  const Connection = RTCPeerConnection;
  return new Promise((resolve) => {
    globalThis.RTCPeerConnection = class extends Connection {
      constructor(config?: RTCConfiguration) {
        super(config);
        globalThis.RTCPeerConnection = Connection;
        const listen = () =>
          this.getReceivers().some((receiver) => receiver.getSynchronizationSources().length > 0)
            ? resolve(performance.mark(mark).startTime - start)
            : setTimeout(listen, 5);
        listen();
      }
    };
  });
}

type DirectCall = {channelId: string; prefix: string; username: string; password: string; mark: string};

/** Gets into a call with the least that is needed: a socket and a connection. Returns the time to the first sound. */
export async function hearDirectly({channelId, prefix, username, password, mark}: DirectCall): Promise<number> {
  const login = await fetch('/api/v4/users/login', {
    method: 'POST',
    body: JSON.stringify({login_id: username, password}),
  });
  const token = login.headers.get('token');
  const start = performance.now();
  const socket = new WebSocket(`${location.origin.replace('http', 'ws')}/api/v4/websocket?calls=true`);
  const connection = new RTCPeerConnection();
  const send = (action: string, data: object) => socket.send(JSON.stringify({action, seq: 1, data}));
  const describe = async () => {
    await connection.setLocalDescription();
    send(`${prefix}ice`, {data: JSON.stringify(connection.localDescription)});
  };
  connection.onicecandidate = ({candidate}) => candidate && send(`${prefix}ice`, {data: JSON.stringify(candidate)});
  connection.ontrack = ({track}) => {
    const player = new Audio();
    player.srcObject = new MediaStream([track]);
    player.play().catch(() => undefined);
  };
  socket.onopen = () => send('authentication_challenge', {token});
  socket.onmessage = async (message) => {
    const {event, data} = JSON.parse(message.data);
    if (event === 'hello') {
      send(`${prefix}join`, {channelID: channelId});
    } else if (event === `${prefix}join`) {
      connection.createDataChannel('calls');
      await describe();
    } else if (event === `${prefix}signal`) {
      const signal = JSON.parse(data.data);
      if (signal.type === 'candidate') {
        while (!connection.remoteDescription) {
          await new Promise((resolve) => setTimeout(resolve, 1));
        }
        await connection.addIceCandidate(signal.candidate);
      } else {
        await connection.setRemoteDescription(signal);
        if (signal.type === 'offer') {
          await describe();
        }
      }
    }
  };
  while (!connection.getReceivers().some((receiver) => receiver.getSynchronizationSources().length > 0)) {
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  const end = performance.mark(mark).startTime;
  send(`${prefix}leave`, {});
  connection.close();
  return end - start;
}

/** Waits while the page does only what it does by itself. */
export async function rest({ms, mark}: {ms: number; mark: string}): Promise<number> {
  await new Promise((resolve) => setTimeout(resolve, ms));
  performance.mark(mark);
  return ms;
}
