/*
 * Hashes passwords with scrypt, and checks one by deriving it again with the stored salt.
 */
import { randomBytes, scrypt, timingSafeEqual } from "node:crypto";
import { promisify } from "node:util";

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
const LENGTH = 32;

/** Salt and hash, both in hexadecimal digits. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, LENGTH);
  return `${salt.toString("hex")}:${key.toString("hex")}`;
}

export async function isPassword(password: string, stored: string): Promise<boolean> {
  const [salt = "", key = ""] = stored.split(":");
  const given = await derive(password, Buffer.from(salt, "hex"), LENGTH);
  // Throws if the lengths differ, so `LENGTH` must stay what it was when the stored hashes were
  // made.
  return timingSafeEqual(given, Buffer.from(key, "hex"));
}
