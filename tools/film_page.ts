/*
 * Draws the single pictures of a film in a browser page. `show` builds the page for one film, and
 * `turnTo` then sets mouth, words and animations to a moment, so it needs a `show` that has
 * finished. Both are reached from outside through `window.filmPage`.
 */
import "@fontsource/nunito-sans/800.css";
import { drawSubject } from "../demo/service/covers";
import { people } from "../demo/service/people";
import { drawPortrait } from "../demo/service/portrait";
import { store } from "../demo/service/store";
import { subjects } from "../demo/service/subjects";
import type { FilmFile } from "./film_files";
import { scenes } from "./film_scenes";

/** What one picture of a film shows. */
interface Moment {
  /** In milliseconds. */
  time: number;
  /** How wide the mouth is open, from 0 to 1. */
  mouth: number;
  /** How much of the sentence has been said, from 0 to 1. */
  said: number;
}

// The module waits here, so `filmPage` exists only once the store has loaded.
await store.load();

/** Answers the voice of who is shown. */
async function show({ film, form }: FilmFile): Promise<string> {
  const { id, width, height, speaker, cover, english } = film;
  const isBare = form === "bare";
  const who = people.get(speaker);
  const person = who ? drawPortrait({ ...who.look, background: "none" }) : "";
  const scene = scenes[id];
  const { body } = document;
  body.className = `${scene ? "feed" : "lesson"} ${isBare ? "bare" : ""}`;
  body.style.cssText = `width:${width}px;height:${height}px;background:${scene?.ground ?? subjects[cover].ground}`;
  const svg = (content: string, view = `0 0 ${width} ${height}`) =>
    `<svg viewBox="${view}">${content}</svg>`;
  // Each word has its own element, which `turnTo` marks as said.
  const words = english.split(" ").map((word) => `<span>${word}</span>`);
  body.innerHTML = `<div class="stage"><div class="scene">${svg(scene?.behind ?? "")}</div>
${scene ? "" : `<div class="subject">${svg(drawSubject(cover), "32 82 236 236")}</div>`}
<div class="person">${person}</div>
<div class="scene">${svg(scene?.before ?? "")}</div></div>
${isBare ? "" : `<div class="bubble"><p>${words.join(" ")}</p></div>`}`;
  // Fonts load only when they are used; without the wait the first pictures could show another
  // one.
  await document.fonts.load("800 36px 'Nunito Sans'");
  return who?.gender === "male" ? "rms" : "slt";
}

function turnTo({ time, mouth, said }: Moment): void {
  // The animations follow the given time instead of the clock, however long a picture takes.
  for (const animation of document.getAnimations()) {
    animation.pause();
    animation.currentTime = time;
  }
  // The mouth is known only by its colour: if the portrait's changes, the lips stand still without
  // an error.
  const lips = document.querySelector('.person [stroke="#8c3b34"]');
  const depth = 2 + 7 * mouth;
  lips?.setAttribute("d", `M53.5 65.5h13c-1 ${depth}-12 ${depth}-13 0z`);
  const words = [...document.querySelectorAll(".bubble span")];
  const length = words.reduce((sum, { textContent }) => sum + textContent.length, 0);
  let before = 0;
  for (const word of words) {
    word.classList.toggle("said", before < said * length);
    before += word.textContent.length;
  }
}

Object.assign(window, { filmPage: { show, turnTo } });
