// Soft instruments that write into a stereo track.
export const rate = 44100;

const steps = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
// "A4" is 440 Hz; "Bb3" and "F#5" work too.
export function hz(name) {
  const sharp = name[1] === '#' ? 1 : name[1] === 'b' ? -1 : 0;
  const octave = Number(name.slice(sharp ? 2 : 1));
  return 440 * 2 ** ((steps[name[0]] + sharp - 9) / 12 + octave - 4);
}

// The same noise each time: a sound that nobody changed stays the same file.
export function noise(seed = 1) {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 31 - 1;
  };
}

export class Track {
  // In a loop what rings over the end goes on at the beginning.
  constructor(seconds, { loop = false } = {}) {
    this.length = Math.round(seconds * rate);
    this.sides = [new Float64Array(this.length), new Float64Array(this.length)];
    this.loop = loop;
  }

  // `sample(t)` for `seconds` from `time` on; `place` from -1 (left) to 1 (right).
  add(time, seconds, sample, place = 0) {
    const start = Math.round(time * rate);
    const left = Math.cos(((place + 1) * Math.PI) / 4) * Math.SQRT2;
    const right = Math.sin(((place + 1) * Math.PI) / 4) * Math.SQRT2;
    for (let i = 0; i < seconds * rate; ++i) {
      let at = start + i;
      if (at >= this.length) {
        if (!this.loop) return;
        at %= this.length;
      }
      const value = sample(i / rate) * Math.min(1, (seconds - i / rate) * 50); // no click at the end
      this.sides[0][at] += value * left;
      this.sides[1][at] += value * right;
    }
  }

  // A small wooden room: damped echoes, a little different on each side.
  reverberate(amount) {
    this.sides = this.sides.map((dry, side) => {
      const wet = new Float64Array(this.length);
      for (const delay of [1557, 1617, 1491, 1422]) {
        const line = new Float64Array(delay + side * 23);
        let at = 0;
        let dull = 0;
        // A loop is played twice, so that its echoes are already there when it starts.
        for (let pass = this.loop ? 0 : 1; pass < 2; ++pass) {
          for (let i = 0; i < this.length; ++i) {
            const echo = line[at];
            dull += (echo - dull) * 0.45;
            line[at] = dry[i] + dull * 0.8;
            at = (at + 1) % line.length;
            if (pass === 1) wet[i] += echo * 0.25;
          }
        }
      }
      return wet.map((value, i) => dry[i] + value * amount);
    });
    return this;
  }

  // Without the silence at the end.
  trimmed() {
    const [left, right] = this.sides;
    let loudest = 0;
    for (let i = 0; i < this.length; ++i) loudest = Math.max(loudest, Math.abs(left[i]), Math.abs(right[i]));
    let end = this.length;
    while (end > 1 && Math.abs(left[end - 1]) < loudest / 500 && Math.abs(right[end - 1]) < loudest / 500) --end;
    this.length = end;
    const fade = Math.min(end, 800);
    this.sides = this.sides.map((side) => side.slice(0, end).map((v, i) => v * Math.min(1, (end - i) / fade)));
    return this;
  }

  normalised(peakDecibels) {
    let loudest = 1e-9;
    for (const side of this.sides) for (const value of side) loudest = Math.max(loudest, Math.abs(value));
    const gain = 10 ** (peakDecibels / 20) / loudest;
    this.sides = this.sides.map((side) => side.map((value) => value * gain));
    return this;
  }

  toWav() {
    const data = Buffer.alloc(44 + this.length * 4);
    data.write('RIFF');
    data.writeUInt32LE(data.length - 8, 4);
    data.write('WAVEfmt ', 8);
    [16, 0x20001, rate, rate * 4, 0x100004].forEach((value, i) => data.writeUInt32LE(value, 16 + i * 4));
    data.write('data', 36);
    data.writeUInt32LE(this.length * 4, 40);
    for (let i = 0; i < this.length; ++i) {
      data.writeInt16LE(Math.round(this.sides[0][i] * 32767), 44 + i * 4);
      data.writeInt16LE(Math.round(this.sides[1][i] * 32767), 46 + i * 4);
    }
    return data;
  }
}

const sine = (frequency, t) => Math.sin(2 * Math.PI * frequency * t);
const attack = (t, seconds) => Math.min(1, t / seconds);

// A little glass bell, higher tones shorter.
export function bell(track, time, frequency, loudness = 1, place = 0) {
  const length = 1.1 * (600 / frequency) ** 0.4;
  track.add(time, length * 1.6, (t) => loudness * attack(t, 0.003) * (
    sine(frequency, t) * Math.exp((-5 * t) / length)
    + 0.22 * sine(frequency * 2.002, t) * Math.exp((-9 * t) / length)
    + 0.09 * sine(frequency * 3.98, t) * Math.exp((-22 * t) / length)), place);
}

// A marimba bar under a soft mallet.
export function wood(track, time, frequency, loudness = 1, place = 0) {
  track.add(time, 0.5, (t) => loudness * attack(t, 0.002) * (
    sine(frequency, t) * Math.exp(-15 * t) + 0.18 * sine(frequency * 3.93, t) * Math.exp(-45 * t)), place);
}

// A drop of water: the pitch runs up.
export function bubble(track, time, frequency, loudness = 1) {
  let phase = 0;
  track.add(time, 0.14, (t) => {
    phase += (frequency * (1 + 6 * t)) / rate;
    return loudness * attack(t, 0.004) * Math.sin(2 * Math.PI * phase) * Math.exp(-26 * t);
  });
}

// Something soft that falls: the pitch runs down.
export function thud(track, time, frequency, loudness = 1) {
  let phase = 0;
  track.add(time, 0.3, (t) => {
    phase += (frequency * (1 + 0.9 * Math.exp(-40 * t))) / rate;
    return loudness * attack(t, 0.004) * Math.sin(2 * Math.PI * phase) * Math.exp(-16 * t);
  });
}

// Wind through a gap: noise around one pitch, swelling and gone.
export function breath(track, time, frequency, loudness = 1) {
  const random = noise(7);
  let low = 0;
  let band = 0;
  const length = 0.7;
  track.add(time, length, (t) => {
    const cut = 2 * Math.sin((Math.PI * frequency * (0.6 + (0.9 * t) / length)) / rate);
    low += cut * band;
    band += cut * (random() - low - 0.5 * band);
    return loudness * 0.35 * band * Math.sin((Math.PI * t) / length) ** 2;
  });
}

// A kitten's "mew": the mouth opens and closes again over a bending voice.
export function meow(track, time, frequency, loudness = 1) {
  const length = 0.34;
  let phase = 0;
  track.add(time, length, (t) => {
    const at = t / length;
    const open = Math.sin(Math.PI * at ** 0.8);
    phase += (frequency * (0.82 + 0.32 * open - 0.12 * at) * (1 + 0.008 * sine(28, t))) / rate;
    let value = 0;
    for (let n = 1; n <= 9; ++n) {
      const tone = n * frequency;
      const formant = (center, width) => Math.exp(-(((tone - center) / width) ** 2));
      value += ((formant(700 + 500 * open, 500) + 0.5 * formant(1500 + 1100 * open, 600) + 0.08) / n) * Math.sin(2 * Math.PI * n * phase);
    }
    return loudness * value * Math.sin(Math.PI * at) ** 0.7;
  });
}

// Held chords that come and go like breathing.
export function pad(track, time, frequency, seconds, loudness = 1, place = 0) {
  const rise = Math.min(0.8, seconds / 3);
  const total = seconds + rise;
  track.add(time, total, (t) => {
    const shape = Math.min(1, t / rise, (total - t) / rise);
    return loudness * shape * shape * (3 - 2 * shape) * (
      0.5 * sine(frequency * 0.9985, t) + 0.5 * sine(frequency * 1.0015, t) + 0.12 * sine(frequency * 2, t));
  }, place);
}

export function bass(track, time, frequency, loudness = 1) {
  track.add(time, 1.2, (t) => loudness * attack(t, 0.012) * (
    sine(frequency, t) + 0.25 * sine(frequency * 2, t) * Math.exp(-6 * t)) * Math.exp(-2.6 * t));
}

// A seed rattle, far back.
export function shaker(track, time, loudness = 1, place = 0) {
  const random = noise(Math.round(time * 1000) + 1);
  let before = 0;
  let dull = 0;
  track.add(time, 0.07, (t) => {
    const value = random();
    const high = value - before;
    before = value;
    dull += (high - dull) * 0.5;
    return loudness * 0.3 * dull * attack(t, 0.012) * Math.exp(-60 * t);
  }, place);
}
