// The displays, and how much room the menu bar has beside the camera's notch.
import AppKit

let items = menuBarItems()
finish(["displays": NSScreen.screens.compactMap { describe($0, items) }])
