/*
 * Computes the number for a label and writes it, hiding the label at zero.
 */
import type { MenuData } from './menu-data';

export function countOf({ complexCounts, unreadCounts }: MenuData, key: string): number {
  // A missing or empty list falls back to the key's own count.
  const parts = complexCounts[key]?.length ? complexCounts[key] : [key];
  return parts.reduce((sum, part) => sum + (unreadCounts[part] ?? 0), 0);
}

export function showCount(label: Element, count: number): void {
  label.textContent = count ? String(count) : '';
  label.classList.toggle('hidden', !count);
}
