import {Asset} from 'expo-asset';
import {useEffect, useEffectEvent, useImperativeHandle, useRef, useState} from 'react';
import {View} from 'react-native';

import {MINUTE} from '@/constants/durations';
import {plainFetch} from '@/platform/http';
import {fewInTurn} from '@/utils/in_order';
import {logDebug} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';

import type {MediaDriver, MediaPlayerProps, VideoStillRequest} from '.';
import {files} from '../files';
import {harmlessAddress} from '../files/browser_store';
import {takeTurn} from '../images/fetched_pictures';
import {ringtonesWith} from './ringtones';

/** A still is taken from the beginning of a video, so that drawing a post never fetches all of it. */
const STILL_BYTES = 4 * 1024 * 1024;
const LONGEST_PLAY_MS = 5000;
const PARTIAL_CONTENT = 206;
/** Videos of which no still can be made, by the still's path. Each attempt would download some megabytes again. */
const unreadable = new Set<string>();
/** The beginning of a video is so long that several would leave pictures no turn. */
const inTurn = fewInTurn(1, 2 * MINUTE);

/** The captions stand clear of the controls at the bottom. */
const CAPTION_PLACE = {snapToLines: false, line: 75};

export const driver: MediaDriver = {
  MediaPlayer,
  makeVideoStill(request) {
    const begin = () => takeTurn(request.source, () => makeVideoStill(request));
    return inTurn(new URL(request.source, location.href).host, begin);
  },
  ringtones: {...ringtonesWith(loop), prepare},
};

type Headers = Record<string, string>;

function MediaPlayer({ref, uri, headers, paused, rate = 1, captions, showsCaptions, style, ...on}: MediaPlayerProps) {
  const video = useRef<HTMLVideoElement>(null);
  const address = useFetched(uri, headers, on.onError);
  const captionsAddress = useFetched(captions?.uri, headers, (error) => logDebug('error on loading captions', error));
  const interrupt = useEffectEvent(on.onInterrupted);
  useImperativeHandle(ref, () => ({
    seek: (currentTime) => video.current && Object.assign(video.current, {currentTime}),
  }));

  useEffect(() => {
    const element = video.current;
    if (!element || !address) {
      return;
    }
    element.playbackRate = rate;
    if (paused) {
      element.pause();
    } else {
      element.play().catch((error: DOMException) => error.name === 'NotAllowedError' && interrupt());
    }
  }, [address, paused, rate]);

  return (
    <View style={style}>
      <video
        ref={video}
        src={address}
        playsInline
        style={{width: '100%', height: '100%'}}
        onDurationChange={({currentTarget: {duration}}) =>
          on.onLoad({duration: Number.isFinite(duration) ? duration : 0})
        }
        onTimeUpdate={({currentTarget: {currentTime}}) => on.onProgress({currentTime})}
        onPause={({currentTarget}) => currentTarget.paused && on.onInterrupted()}
        onEnded={on.onEnd}
        onError={({currentTarget}) => on.onError(currentTarget.error?.message)}
      >
        {showsCaptions && captionsAddress && (
          <track
            ref={show}
            kind='captions'
            src={captionsAddress}
            srcLang={captions?.language}
            label={captions?.title}
          />
        )}
      </video>
    </View>
  );
}

function show(element: HTMLTrackElement | null) {
  if (element) {
    element.track.mode = 'showing';
    element.onload = () => Array.from(element.track.cues ?? [], (cue) => Object.assign(cue, CAPTION_PLACE));
  }
}

/** The browser's player sends no headers, so it plays from memory. */
function useFetched(uri: string | undefined, headers: Headers | undefined, onError: (error: unknown) => void) {
  const [address, setAddress] = useState<string>();
  const request = useEffectEvent((from: string, signal: AbortSignal) => fetchAddress(from, headers, signal));
  const fail = useEffectEvent(onError);
  useEffect(() => {
    const wanted = new AbortController();
    if (uri) {
      request(uri, wanted.signal).then(setAddress, (error: unknown) => wanted.signal.aborted || fail(error));
    }
    return () => wanted.abort();
  }, [uri]);
  return address;
}

/** The address is valid until the signal aborts. */
async function fetchAddress(uri: string, headers: Headers | undefined, signal: AbortSignal) {
  const answer = await plainFetch(uri, {headers, signal});
  if (!answer.ok) {
    throw new Error(`A recording was refused with status ${answer.status}`);
  }
  const address = harmlessAddress(await answer.blob());
  signal.addEventListener('abort', () => URL.revokeObjectURL(address));
  return address;
}

async function makeVideoStill(request: VideoStillRequest) {
  const {source, headers, destination} = request;
  if (unreadable.has(destination)) {
    throw new Error('A video could not be read before');
  }
  const answer = await plainFetch(source, {headers: headers && {...headers, Range: `bytes=0-${STILL_BYTES - 1}`}});
  if (!answer.ok) {
    throw new Error(`A video was refused with status ${answer.status}`);
  }
  const beginning = await answer.blob();
  const size = Number(/\/(\d+)$/.exec(answer.headers.get('content-range') ?? '')?.[1] ?? 0);
  try {
    await drawStill(beginning, request);
  } catch (error) {
    const whole = size > beginning.size && (await withEnd(beginning, size, request));
    unreadable.add(destination);
    if (!whole) {
      throw error;
    }
    await drawStill(whole, request);
    unreadable.delete(destination);
  }
}

/**
 * Fetches the end of the video, too, where many cameras write its index. Nothing of what lies between is needed for a
 * still, only its length.
 */
async function withEnd(beginning: Blob, size: number, {source, headers}: VideoStillRequest) {
  const endAt = Math.max(beginning.size, size - STILL_BYTES);
  const answer = await plainFetch(source, {headers: {...headers, Range: `bytes=${endAt}-${size - 1}`}});
  if (answer.status !== PARTIAL_CONTENT) {
    throw new Error(`The end of a video was refused with status ${answer.status}`);
  }
  const gap = endAt - beginning.size;
  const empty = new Blob([new Uint8Array(Math.min(gap, STILL_BYTES))]);
  const blocks = Array.from({length: Math.floor(gap / STILL_BYTES)}, () => empty);
  const parts = [beginning, ...blocks, empty.slice(0, gap % STILL_BYTES), await answer.blob()];
  return new Blob(parts, {type: beginning.type});
}

/**
 * Draws a still of the video. Plays up to it instead of jumping there: in a recording without an index, as browsers
 * write them, a jump never ends, and in Firefox some such jumps silence the whole app.
 */
async function drawStill(content: Blob, {timeMs, destination}: VideoStillRequest) {
  const address = harmlessAddress(content);
  const video = document.createElement('video');
  Object.assign(video, {muted: true, playsInline: true, defaultPlaybackRate: 2, src: address});
  try {
    await new Promise<void>((resolve, reject) => {
      video.ontimeupdate = () => video.currentTime >= timeMs / 1000 && resolve();
      video.onended = () => resolve();
      // What was fetched of a large recording may end sooner. Then the last picture before that is taken.
      video.onerror = () => (video.videoWidth > 0 ? resolve() : reject(new Error('A video could not be read')));
      // The time limit begins only here, since in a hidden tab a video does not begin before somebody looks.
      video.onplaying = () => setTimeout(resolve, LONGEST_PLAY_MS);
      video.play().catch(reject);
    });
    const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    const still = await canvas.convertToBlob({type: 'image/jpeg', quality: 0.8});
    await files.writeBytes(destination, new Uint8Array(await still.arrayBuffer()));
  } finally {
    // A browser has few decoders, and this frees one at once.
    video.removeAttribute('src');
    video.load();
    URL.revokeObjectURL(address);
  }
}

/** The one player for all ringtones: Safari lets only those begin by themselves that were loaded at a press. */
const ringer = new Audio();
ringer.loop = true;
const rings = newestRun();

function prepare() {
  addEventListener('click', () => ringer.load(), {once: true, capture: true});
}

async function loop(sound: number) {
  const isNewest = rings.begin();
  ringer.src = Asset.fromModule(sound).uri;
  // A browser refuses to play sound on a page that nobody has touched yet.
  ringer.play().catch((error: unknown) => logDebug('A sound was not played', error));
  return () => isNewest() && ringer.pause();
}
