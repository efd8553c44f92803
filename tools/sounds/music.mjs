// The tunes: sixteen bars each, which end where they begin.
import { Track, bass, bell, hz, noise, pad, shaker, wood } from './instruments.mjs';

const chords = {
  C: ['C3', 'E4', 'G4', 'B4'], Am: ['A2', 'C4', 'E4', 'G4'], F: ['F2', 'A3', 'C4', 'E4'], G: ['G2', 'B3', 'D4', 'A4'],
  Dm: ['D3', 'F4', 'A4', 'C5'], Em: ['E3', 'G4', 'B4', 'D5'], Bb: ['Bb2', 'D4', 'F4', 'A4'],
};
const octaveUp = (name) => name.slice(0, -1) + (Number(name.at(-1)) + 1);

// `melody`: a bar of eight quavers a text, "." rests. `busy` is how often the plucked notes come, 0 to 1.
function compose({ beatsPerMinute, harmony, melody, busy, rattle, lead }) {
  const beat = 60 / beatsPerMinute;
  const track = new Track(harmony.length * 4 * beat, { loop: true });
  const random = noise(42);
  harmony.forEach((name, bar) => {
    const start = bar * 4 * beat;
    const [root, ...tones] = chords[name];
    tones.forEach((tone, i) => pad(track, start, hz(tone), 4 * beat, 0.075, i * 0.5 - 0.5));
    bass(track, start, hz(root), 0.3);
    bass(track, start + 2.5 * beat, hz(root), 0.17);
    for (let quaver = 0; quaver < 8; ++quaver) {
      const time = start + (quaver * beat) / 2;
      const tone = octaveUp(tones[[0, 1, 2, 1, 0, 2, 1, 2][quaver]]);
      if (quaver % 2 === 0 || (random() + 1) / 2 < busy) wood(track, time, hz(tone), 0.1 + 0.03 * random(), 0.45);
      if (rattle) shaker(track, time, quaver % 4 === 2 ? rattle : rattle / 2, -0.5);
    }
    (melody[bar % melody.length] ?? '').split(' ').forEach((note, quaver) => {
      if (note && note !== '.') lead(track, start + (quaver * beat) / 2, hz(note), 0.17, -0.2);
    });
  });
  return track.reverberate(0.4).normalised(-12);
}

export const tunes = {
  camp: () => compose({
    beatsPerMinute: 96, busy: 0.45, rattle: 0.12, lead: bell,
    harmony: ['C', 'Am', 'F', 'G', 'C', 'Em', 'F', 'G', 'Am', 'Em', 'F', 'C', 'Dm', 'Am', 'F', 'G'],
    melody: [
      'E5 . G5 . A5 . G5 .', 'E5 . . D5 C5 . . .', 'A4 . C5 . D5 . E5 .', 'D5 . . . . . . .',
      'E5 . G5 . A5 . C6 .', 'B5 . . G5 E5 . . .', 'A5 . G5 . E5 . C5 .', 'D5 . . . . . G5 .',
      'A5 . . G5 E5 . . .', 'G5 . . E5 B4 . . .', 'A4 . C5 . F5 . E5 .', 'E5 . . . . . . .',
      'F5 . . E5 D5 . . .', 'E5 . . D5 C5 . . .', 'A4 . C5 . E5 . D5 .', 'D5 . . . . . . .',
    ],
  }),
  map: () => compose({
    beatsPerMinute: 84, busy: 0.2, rattle: 0, lead: bell,
    harmony: ['F', 'C', 'Dm', 'Bb', 'F', 'C', 'Bb', 'C', 'Dm', 'Am', 'Bb', 'F'],
    melody: [
      'C5 . . . A5 . . G5', 'E5 . . . . . . .', 'F5 . . E5 D5 . . .', 'D5 . . . F5 . . .',
      'A5 . . . C6 . . A5', 'G5 . . . . . . .', 'F5 . . D5 F5 . . .', 'E5 . . . . . . .',
      'D5 . . F5 A5 . . .', 'G5 . . E5 C5 . . .', 'D5 . . . F5 . . D5', 'C5 . . . . . . .',
    ],
  }),
  level: () => compose({
    beatsPerMinute: 108, busy: 0.7, rattle: 0.2, lead: wood,
    harmony: ['Am', 'F', 'C', 'G', 'Am', 'F', 'G', 'Em', 'F', 'G', 'Em', 'Am', 'Dm', 'F', 'G', 'G'],
    melody: [
      'A5 . E5 . A5 . C6 .', 'A5 . F5 . C5 . . .', 'G5 . E5 . G5 . C6 .', 'B5 . G5 . D5 . . .',
      'C6 . B5 . A5 . E5 .', 'F5 . A5 . C6 . . .', 'B5 . A5 . G5 . D5 .', 'E5 . . . . . . .',
      'A5 . . C6 . . A5 .', 'B5 . . D6 . . B5 .', 'G5 . B5 . E6 . . .', 'C6 . . . A5 . . .',
      'D5 . F5 . A5 . . .', 'C6 . A5 . F5 . . .', 'G5 . A5 . B5 . . .', 'D5 . . . E5 . G5 .',
    ],
  }),
  speed: () => compose({
    beatsPerMinute: 138, busy: 0.85, rattle: 0.3, lead: wood,
    harmony: ['Dm', 'Bb', 'F', 'C', 'Dm', 'Bb', 'C', 'Am', 'Bb', 'C', 'Dm', 'F', 'G', 'Bb', 'C', 'C'],
    melody: [
      'D5 D5 A5 . F5 . D5 .', 'F5 F5 D6 . Bb5 . F5 .', 'A5 . C6 A5 F5 . C5 .', 'G5 . E5 . C5 . E5 .',
      'D5 D5 A5 . D6 . A5 .', 'Bb5 . D6 Bb5 F5 . . .', 'G5 . C6 . E6 . C6 .', 'A5 . . . E5 . . .',
      'F5 . Bb5 . D6 . Bb5 .', 'G5 . C6 . E6 . C6 .', 'A5 . D6 . F6 . D6 .', 'C6 . A5 . F5 . . .',
      'B5 . G5 . D5 . G5 .', 'Bb5 . F5 . D5 . F5 .', 'G5 . A5 . Bb5 . C6 .', 'E6 . C6 . G5 . . .',
    ],
  }),
  event: () => compose({
    beatsPerMinute: 116, busy: 0.6, rattle: 0.26, lead: bell,
    harmony: ['C', 'F', 'C', 'G', 'Am', 'F', 'G', 'C', 'F', 'C', 'Dm', 'G', 'Am', 'F', 'G', 'C'],
    melody: [
      'G5 . E5 G5 C6 . G5 .', 'A5 . F5 A5 C6 . . .', 'G5 . E5 G5 C6 . E6 .', 'D6 . B5 . G5 . . .',
      'C6 . A5 C6 E6 . C6 .', 'A5 . C6 A5 F5 . . .', 'B5 . D6 . B5 . G5 .', 'C6 . . . . . G5 .',
      'A5 A5 C6 . A5 . F5 .', 'G5 G5 C6 . G5 . E5 .', 'F5 F5 A5 . F5 . D5 .', 'G5 . A5 . B5 . D6 .',
      'E6 . C6 . A5 . C6 .', 'D6 . C6 . A5 . F5 .', 'G5 . B5 . D6 . B5 .', 'C6 . . . C6 . . .',
    ],
  }),
  // A lullaby for the moon.
  lanterns: () => compose({
    beatsPerMinute: 76, busy: 0.15, rattle: 0, lead: bell,
    harmony: ['Am', 'Em', 'F', 'C', 'Dm', 'Am', 'Bb', 'Em', 'Am', 'F', 'C', 'G', 'Dm', 'F', 'Em', 'Am'],
    melody: [
      'A5 . . . E5 . G5 .', 'B5 . . . G5 . . .', 'A5 . . G5 F5 . C5 .', 'E5 . . . . . . .',
      'F5 . . . A5 . D6 .', 'C6 . . . A5 . . .', 'D6 . . C6 Bb5 . F5 .', 'G5 . . . . . E5 .',
      'A5 . . . C6 . E6 .', 'C6 . . A5 F5 . . .', 'G5 . . . E5 . C5 .', 'D5 . . . G5 . . .',
      'F5 . . . D5 . A5 .', 'C6 . . A5 F5 . . .', 'B5 . . . G5 . E5 .', 'A5 . . . . . . .',
    ],
  }),
  // Sleigh bells.
  snow: () => compose({
    beatsPerMinute: 124, busy: 0.5, rattle: 0.34, lead: bell,
    harmony: ['C', 'Em', 'F', 'G', 'C', 'Am', 'Dm', 'G', 'F', 'Em', 'Dm', 'C', 'F', 'G', 'Am', 'G'],
    melody: [
      'E6 . E6 . C6 D6 E6 .', 'D6 . B5 . G5 . . .', 'C6 . C6 . A5 B5 C6 .', 'B5 . . G5 D6 . . .',
      'E6 . G6 . E6 D6 C6 .', 'C6 . A5 . E5 . . .', 'F5 A5 D6 . C6 . A5 .', 'B5 . . . G5 . . .',
      'A5 . C6 . F6 . C6 .', 'G5 . B5 . E6 . B5 .', 'F5 . A5 . D6 . A5 .', 'E5 . G5 . C6 . . .',
      'F6 . E6 . D6 . C6 .', 'D6 . C6 . B5 . G5 .', 'C6 . B5 . A5 . E5 .', 'G5 . A5 . B5 . D6 .',
    ],
  }),
};
