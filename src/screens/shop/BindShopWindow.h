/*
 * Declares the calls that enter the shop window and its components.
 */
#pragma once

namespace Purrfold {

class ComponentRegistry;
class WindowManager;

void RegisterShopWindow(WindowManager& windows);
void BindShopWindow(ComponentRegistry& components);

} // namespace Purrfold
