import {readFileSync} from 'node:fs';
import {join} from 'node:path';

import {RtpHeader, RtpPacket} from 'werift';

// The notes are a tune that a browser's Opus encoder has made: one packet for each 20 ms.
import NOTES from './voice.json';

const NOTE_MS = 20;
const TICKS_PER_NOTE = 960;
const TICKS_PER_SECOND_OF_VIDEO = 90_000;
const MAX_PAYLOAD = 1100;

/** A lossy WebP picture is one whole frame of VP8 video. */
const SLIDE = frameOf(readFileSync(join(__dirname, 'slide.webp')));

type Send = (packet: RtpPacket) => void;

/** Plays the notes in place of somebody's voice, until it is stopped. It can be started again. */
export function createVoice(send: Send) {
  const header = new RtpHeader();
  let timer: ReturnType<typeof setInterval> | undefined;
  let note = 0;

  function stop() {
    clearInterval(timer);
  }

  return {
    start() {
      stop();
      let due = Date.now();
      timer = setInterval(() => {
        // On a busy machine the timer is late. The notes that it missed are sent at once.
        for (; due <= Date.now(); due += NOTE_MS) {
          send(packetOf(header, Buffer.from(NOTES[note++ % NOTES.length], 'base64')));
          header.timestamp += TICKS_PER_NOTE;
        }
      }, NOTE_MS).unref();
    },
    stop,
  };
}

/** Sends the slide every second, for those who join later, until the returned function is called. */
export function showSlide(send: Send): () => void {
  const header = new RtpHeader();
  const timer = setInterval(() => {
    for (let start = 0; start < SLIDE.length; start += MAX_PAYLOAD) {
      // The first byte marks the beginning of a frame, and `marker` its end.
      const descriptor = Buffer.of(start === 0 ? 0x10 : 0);
      header.marker = start + MAX_PAYLOAD >= SLIDE.length;
      send(packetOf(header, Buffer.concat([descriptor, SLIDE.subarray(start, start + MAX_PAYLOAD)])));
    }
    header.timestamp += TICKS_PER_SECOND_OF_VIDEO;
  }, 1000).unref();
  return () => clearInterval(timer);
}

function packetOf(header: RtpHeader, payload: Buffer): RtpPacket {
  header.sequenceNumber = (header.sequenceNumber + 1) % 0x10000;
  return new RtpPacket(header, payload);
}

function frameOf(webp: Buffer): Buffer {
  const start = webp.indexOf('VP8 ') + 8;
  return webp.subarray(start, start + webp.readUInt32LE(start - 4));
}
