// Writes content/Sounds: node tools/sounds/make.mjs [name ...]. Needs sox with its Vorbis format.
// Everything is made of a few soft instruments (instruments.mjs); the tunes are in music.mjs.
import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { Track, bell, breath, bubble, hz, meow, thud, wood } from './instruments.mjs';
import { tunes } from './music.mjs';

const out = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../../content/Sounds');
const scale = ['C5', 'D5', 'E5', 'G5', 'A5', 'C6', 'D6', 'E6', 'G6'];

// `notes`: [time, instrument, note, loudness] one after another; `peak` in decibels.
const effect = (peak, room, ...notes) => () => {
  const track = new Track(2.5);
  for (const [time, play, note, loudness = 1] of notes) play(track, time, note && hz(note), loudness);
  return track.reverberate(room).trimmed().normalised(peak);
};
const run = (play, from, names, step, loudness = 1) =>
  names.map((name, i) => [from + i * step, play, name, loudness]);

const sounds = {
  pick: effect(-14, 0.08, [0, bubble, 'G4'], [0.015, wood, 'G5', 0.5]),
  drop: effect(-14, 0.08, [0, thud, 'C3'], [0, wood, 'C5', 0.5]),
  tap: effect(-14, 0.08, [0, wood, 'E5'], [0, bubble, 'E4', 0.4]),
  merge_big: effect(-9, 0.3, ...run(bell, 0, ['C5', 'E5', 'G5', 'C6', 'E6'], 0.065), [0.33, bell, 'G6', 0.8], [0, bubble, 'C4']),
  heal: effect(-12, 0.35, [0, breath, 'E5', 0.5], ...run(bell, 0.04, ['G4', 'B4', 'D5', 'G5'], 0.09, 0.7)),
  cloud_open: effect(-11, 0.4, [0, breath, 'A5', 1.2], ...run(bell, 0.12, ['E5', 'A5', 'B5', 'E6'], 0.11, 0.55)),
  button: effect(-15, 0.06, [0, wood, 'A5'], [0, bubble, 'A4', 0.5]),
  popup_open: effect(-14, 0.15, [0, breath, 'C5', 0.25], [0.02, wood, 'E5'], [0.09, wood, 'A5']),
  popup_close: effect(-16, 0.12, [0, wood, 'A5'], [0.07, wood, 'E5']),
  coin: effect(-14, 0.12, [0, bell, 'B5', 0.6], [0.06, bell, 'E6']),
  star_1: effect(-11, 0.3, [0, bell, 'G5'], [0.08, bell, 'C6']),
  star_2: effect(-11, 0.3, [0, bell, 'A5'], [0.08, bell, 'D6']),
  star_3: effect(-10, 0.35, [0, bell, 'C6'], [0.08, bell, 'E6'], [0.18, bell, 'G6', 0.8]),
  level_complete: effect(-9, 0.35, ...run(wood, 0, ['C5', 'C5', 'C5'], 0.12), ...run(bell, 0.36, ['E5', 'G5', 'C6'], 0.14), [0.78, bell, 'E6'], [0.78, bell, 'G5', 0.7], [0.78, bell, 'C5', 0.7]),
  record: effect(-10, 0.35, ...run(bell, 0, ['G5', 'A5', 'B5', 'D6', 'G6'], 0.07)),
  collection: effect(-12, 0.3, [0, breath, 'D5', 0.3], ...run(bell, 0.05, ['D5', 'A5', 'D6'], 0.1)),
  quest_complete: effect(-10, 0.3, [0, wood, 'G4'], ...run(bell, 0.06, ['D5', 'G5', 'B5'], 0.1), [0.4, bell, 'G6', 0.8], [0.4, bell, 'D6', 0.5]),
  wonder: effect(-8, 0.5, [0, breath, 'C5', 1], ...run(bell, 0.1, ['C5', 'G5', 'C6', 'E6', 'G6'], 0.13), [0.85, bell, 'C6'], [0.85, bell, 'E6', 0.8], [0.85, bell, 'G5', 0.8], [1.05, bell, 'C7', 0.5]),
  cloud_key: effect(-10, 0.4, [0, wood, 'A5'], [0.08, wood, 'E6'], [0.16, thud, 'A3', 0.6], [0.2, breath, 'A5', 1.1], ...run(bell, 0.34, ['C#6', 'E6', 'A6'], 0.1, 0.6)),
  cloud_gold: effect(-10, 0.45, [0, breath, 'D6', 1.1], ...run(bell, 0.1, ['D5', 'F#5', 'A5', 'D6', 'F#6', 'A6'], 0.08, 0.65)),
  chest: effect(-11, 0.25, [0, thud, 'G3'], [0.05, wood, 'D5', 0.7], ...run(bell, 0.14, ['G5', 'B5', 'D6'], 0.07, 0.8)),
  error: effect(-13, 0.08, [0, thud, 'D4'], [0.13, thud, 'B3', 0.9], [0, wood, 'D5', 0.4], [0.13, wood, 'B4', 0.4]),
  meow_1: effect(-14, 0.1, [0, meow, 'E5']),
  meow_2: effect(-14, 0.1, [0, meow, 'G5']),
  meow_3: effect(-14, 0.1, [0, meow, 'C5']),
};
// Each merge of a combo sounds one step higher.
for (let step = 0; step < 6; ++step) {
  sounds[`merge_${step + 1}`] = effect(-11, 0.2, [0, bubble, 'C4'], ...run(bell, 0, scale.slice(step, step + 4).filter((_, i) => i !== 1), 0.06));
}
for (const [name, compose] of Object.entries(tunes)) sounds[`music_${name}`] = compose;

const wanted = process.argv.slice(2);
const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'purrfold-sounds-'));
fs.mkdirSync(out, { recursive: true });
for (const [name, make] of Object.entries(sounds)) {
  if (wanted.length && !wanted.includes(name)) continue;
  const wav = path.join(folder, `${name}.wav`);
  fs.writeFileSync(wav, make().toWav());
  execFileSync('sox', [wav, '-C', '3', path.join(out, `${name}.ogg`)]);
}
fs.rmSync(folder, { recursive: true });
