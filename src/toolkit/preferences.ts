import { get, update, type UseStore } from "idb-keyval";
import { openStore } from "@/toolkit/key_value_store";
import { wait } from "@/toolkit/timer";

type Value = boolean | number | string | string[];

const prefix = "preferences.";
const secretPrefixes: string[] = [];

/**
 * The settings and small data of the app, by key. They lie in localStorage, so the host may end the
 * page right after a write. When all processes end at once, the last half second is lost.
 */
export class Preferences {
  private static opened: Promise<Preferences> | undefined;

  private constructor(
    private readonly values = new Map<string, unknown>(),
    /** Stands before each key. */
    private readonly owner = "",
  ) {}

  static instance(): Promise<Preferences> {
    return (Preferences.opened ??= Preferences.open());
  }

  /** The part of the store that belongs to one person. */
  static async of(owner: string): Promise<Preferences> {
    const { values } = await Preferences.instance();
    return new Preferences(values, `@${owner}/`);
  }

  /** Reads everything anew, as the next start of the app does. */
  static async open(): Promise<Preferences> {
    const preferences = new Preferences();
    await Promise.all(storedKeys().map((key) => preferences.load(key)));
    preferences.encryptSecrets();
    return preferences;
  }

  /** From now on the values of all keys that begin with `keyPrefix` lie encrypted. */
  static protect(keyPrefix: string): void {
    secretPrefixes.push(keyPrefix);
    void Preferences.opened?.then((preferences) => preferences.encryptSecrets());
  }

  getBool(key: string): boolean | undefined {
    const value = this.get(key);
    return typeof value === "boolean" ? value : undefined;
  }

  getInt(key: string): number | undefined {
    const value = this.get(key);
    return Number.isInteger(value) ? (value as number) : undefined;
  }

  getString(key: string): string | undefined {
    const value = this.get(key);
    return typeof value === "string" ? value : undefined;
  }

  getStringList(key: string): string[] | undefined {
    const value = this.get(key);
    return Array.isArray(value) ? [...value] : undefined;
  }

  /** As all setters: the value can be read at once, the promise tells whether it was stored. */
  setBool(key: string, value: boolean): Promise<boolean> {
    return this.set(key, value);
  }

  setInt(key: string, value: number): Promise<boolean> {
    return this.set(key, value);
  }

  setString(key: string, value: string): Promise<boolean> {
    return this.set(key, value);
  }

  setStringList(key: string, value: readonly string[]): Promise<boolean> {
    return this.set(key, [...value]);
  }

  containsKey(key: string): boolean {
    return this.values.has(this.owner + key);
  }

  keys(): string[] {
    return this.namesIn([...this.values.keys()]);
  }

  remove(key: string): void {
    this.values.delete(this.owner + key);
    localStorage.removeItem(prefix + this.owner + key);
  }

  clear(): void {
    for (const key of [...this.keys(), ...this.namesIn(storedKeys())]) this.remove(key);
  }

  private namesIn(keys: readonly string[]): string[] {
    const own = keys.filter((key) => key.startsWith(this.owner));
    return own.map((key) => key.slice(this.owner.length));
  }

  private get(key: string): unknown {
    return this.values.get(this.owner + key);
  }

  private async set(name: string, value: Value): Promise<boolean> {
    const key = this.owner + name;
    this.values.set(key, value);
    try {
      let entry = JSON.stringify(value);
      if (isSecret(key)) {
        entry = await encrypt(key, entry);
        // A later write or removal counts.
        if (this.values.get(key) !== value) return true;
      }
      localStorage.setItem(prefix + key, entry);
      return true;
    } catch {
      return false;
    }
  }

  private async load(key: string): Promise<void> {
    const entry = localStorage.getItem(prefix + key) ?? "";
    // Without the key's database a secret is out of reach, but not lost.
    if (isEncrypted(entry) && !(await secretKey().catch(() => undefined))) return;
    try {
      const text = isEncrypted(entry) ? await decrypt(key, entry) : entry;
      this.values.set(key, JSON.parse(text));
    } catch {
      localStorage.removeItem(prefix + key);
    }
  }

  /** Those that were written before their prefix was protected. */
  private encryptSecrets(): void {
    for (const [key, value] of this.values) {
      const entry = localStorage.getItem(prefix + key);
      if (isSecret(key) && entry && !isEncrypted(entry)) void this.set(key, value as Value);
    }
  }
}

function storedKeys(): string[] {
  const names = Object.keys(localStorage).filter((name) => name.startsWith(prefix));
  return names.map((name) => name.slice(prefix.length));
}

function isSecret(key: string): boolean {
  const name = key.replace(/^@[^/]*\//, "");
  return secretPrefixes.some((secretPrefix) => name.startsWith(secretPrefix));
}

// No JSON begins like this.
const encryptedMark = "aes:";
const ivLength = 12;

function isEncrypted(entry: string): boolean {
  return entry.startsWith(encryptedMark);
}

async function encrypt(key: string, text: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const bytes = new TextEncoder().encode(text);
  const encrypted = await crypto.subtle.encrypt(algorithm(key, iv), await secretKey(), bytes);
  const all = [...iv, ...new Uint8Array(encrypted)];
  return encryptedMark + btoa(all.map((byte) => String.fromCharCode(byte)).join(""));
}

async function decrypt(key: string, entry: string): Promise<string> {
  const binary = atob(entry.slice(encryptedMark.length));
  const bytes = Uint8Array.from(binary, (char) => char.charCodeAt(0));
  const iv = bytes.slice(0, ivLength);
  const encrypted = bytes.slice(ivLength);
  const text = await crypto.subtle.decrypt(algorithm(key, iv), await secretKey(), encrypted);
  return new TextDecoder().decode(text);
}

/** The preference's key is bound in, so that no entry can take the place of another. */
function algorithm(key: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(key) };
}

/** How long the key's database may take. Some never answer, and the app must start. */
const patience = 3000;
let loadedKey: Promise<CryptoKey> | undefined;

function secretKey(): Promise<CryptoKey> {
  loadedKey ??= Promise.race([loadKey(), giveUp()]).catch((error: unknown) => {
    loadedKey = undefined;
    throw error;
  });
  return loadedKey;
}

async function giveUp(): Promise<never> {
  await wait(patience);
  throw new Error("The database of the secrets' key does not answer");
}

/** The key never leaves the browser engine: it can be used, but not read. */
async function loadKey(): Promise<CryptoKey> {
  const store = openStore("preferences", "keys");
  return (await get<CryptoKey>("secrets", store)) ?? createKey(store);
}

async function createKey(store: UseStore): Promise<CryptoKey> {
  const usages: KeyUsage[] = ["encrypt", "decrypt"];
  const fresh = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, usages);
  let kept = fresh;
  // Another page of the app may have been quicker.
  await update<CryptoKey>("secrets", (other) => (kept = other ?? fresh), store);
  return kept;
}
