// Makes the ringtones: `npm install --no-save @breezystack/lamejs`, then `node scripts/sounds/build.mjs`.

import {mkdirSync, writeFileSync} from 'node:fs';

import {Mp3Encoder} from '@breezystack/lamejs';

const RATE = 24000;
const KILOBITS = 48;
const FOLDER = new URL('../../assets/sounds/', import.meta.url);

// How loud each overtone is compared with the tone, and how many seconds a note takes to fade.
const BELL = {overtones: [1, 0.25, 0.12, 0.04], fade: 0.55};
const WOOD = {overtones: [1, 0.05, 0.02, 0.3], fade: 0.16};
const STRING = {overtones: [1, 0.5, 0.3, 0.18, 0.1], fade: 0.24};

/** Notes are half-tones above the A of 440 Hz and last one step each; `null` is a rest. A ring ends in silence. */
const RINGTONES = {
  calm: {voice: BELL, step: 0.34, rest: 1.1, notes: [-5, 2, 7, 3, 10, 7]},
  cheerful: {voice: WOOD, step: 0.12, rest: 0.9, notes: [3, 7, 10, 15, null, 10, 15, 19, null, 15, 10, 15]},
  dynamic: {voice: STRING, step: 0.14, rest: 0.7, notes: [0, null, 0, 7, null, 5, null, 12, 10, null, 7, null]},
  urgent: {voice: STRING, step: 0.09, rest: 0.5, notes: [12, 8, 12, 8, 12, 8, null, null, 12, 8, 12, 8, 12, 8]},
};

mkdirSync(FOLDER, {recursive: true});
for (const [name, ringtone] of Object.entries(RINGTONES)) {
  writeFileSync(new URL(`calls_${name}.mp3`, FOLDER), encode(play(ringtone)));
}

function play({voice, step, rest, notes}) {
  const samples = new Float64Array(Math.ceil((notes.length * step + rest) * RATE));
  notes.forEach((note, index) => {
    if (note !== null) {
      strike(samples, Math.round(index * step * RATE), 440 * 2 ** (note / 12), voice);
    }
  });
  const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  return Int16Array.from(samples, (sample) => (sample / peak) * 0.7 * 32767);
}

function strike(samples, from, frequency, {overtones, fade}) {
  for (let index = from; index < samples.length; index++) {
    const time = (index - from) / RATE;
    const untilEnd = (samples.length - index) / RATE;
    // Each note fades in and out, or its beginning and end would click.
    const loudness = Math.min(time / 0.004, 1) * Math.exp(-time / fade) * Math.min(untilEnd / 0.1, 1);
    overtones.forEach((share, order) => {
      const overtone = frequency * (order + 1);
      samples[index] += share * loudness * Math.exp((-time * order) / fade) * Math.sin(2 * Math.PI * overtone * time);
    });
  }
}

function encode(samples) {
  const encoder = new Mp3Encoder(1, RATE, KILOBITS);
  return Buffer.concat([encoder.encodeBuffer(samples), encoder.flush()].map((part) => Buffer.from(part)));
}
